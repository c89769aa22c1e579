"""Writes formula_values.txt: what formulas must give, worked out with Python's own decimals and fractions."""
import decimal
import math
import random
import struct
from decimal import Decimal
from fractions import Fraction

decimal.getcontext().prec = 28
random.seed(5)


def single(exact):
    """The float nearest to an exact number, halves to the even neighbour."""
    near = struct.unpack('f', struct.pack('f', float(exact)))[0]
    bits = struct.unpack('i', struct.pack('f', near))[0]
    around = [struct.unpack('f', struct.pack('i', b))[0] for b in (bits - 1, bits, bits + 1) if b >= 0 or bits < 0]
    return min(around, key=lambda f: (abs(Fraction(f) - Fraction(exact)), struct.unpack('i', struct.pack('f', f))[0] % 2))


def operand(kind, value):
    if kind in 'il':
        return Decimal(value)
    return decimal.Context(prec=7 if kind == 'f' else 15).create_decimal(Decimal(value))


def convert(kind, exact):
    if kind in 'il':
        return int(exact)
    return single(exact) if kind == 'f' else float(Fraction(exact))


def calculate(kind_a, a, sign, kind_b, b):
    kind = next(k for k in 'dfli' if k in (kind_a, kind_b))
    x, y = operand(kind_a, a), operand(kind_b, b)
    result = {'+': lambda: x + y, '-': lambda: x - y, '*': lambda: x * y, '/': lambda: x / y}[sign]()
    return kind, convert(kind, result)


def draw(kind):
    if kind == 'i':
        return random.randint(-40000, 40000) or 1
    if kind == 'l':
        return random.randint(-10**9, 10**9) or 1
    value = random.choice([1, -1]) * 10 ** random.uniform(-5, 8)
    return single(value) if kind == 'f' else value


def power(x, y):
    return single(math.pow(x, y))


def curve(base, most, level, max_level, t, bonus):
    def f(kind_a, a, sign, kind_b, b):
        return calculate(kind_a, a, sign, kind_b, b)[1]
    exponent = f('f', f('f', single(level), '/', 'f', single(max_level)), '*', 'f', single(t))
    factor = power(f('f', single(most), '/', 'f', single(base)), exponent)
    return round(Fraction(single(Fraction(f('i', base, '*', 'f', factor)) * Fraction(single(bonus)))))


with open(__file__.replace('.py', '.txt'), 'w') as out:
    for _ in range(400):
        kind_a, kind_b, sign = random.choice('ilfd'), random.choice('ilfd'), random.choice('+-*/')
        a, b = draw(kind_a), draw(kind_b)
        if sign == '*' and {kind_a, kind_b} == {'i'}:
            a, b = a % 40000, b % 40000
        kind, result = calculate(kind_a, a, sign, kind_b, b)
        print(sign, kind_a, repr(a), kind_b, repr(b), kind, repr(result), file=out)
    for _ in range(400):
        max_level = random.randint(1, 120)
        given = (random.randint(1, 3000), random.randint(1, 20000), random.randint(0, max_level), max_level,
                 random.choice([0.67, 1.0, 1.5]), random.choice([1.0, 1.05, 1.2]))
        print('curve', *given, curve(*given), file=out)
