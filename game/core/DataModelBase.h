#pragma once
#include "engine/data/Fields.h"

// Base of the records that come from the server and the static tables. A record is filled first (a row by column names,
// a reply by its parser) and then completes itself once in `parse`: texts holding JSON become values, codes become
// types.
class DataModelBase : public NoFields {
public:
    virtual ~DataModelBase() = default;
    void init(bool forceInit = false) {
        if (_initiated && !forceInit) return;
        _initiated = true;
        parse();
    }

protected:
    DataModelBase() = default;
    DataModelBase(const DataModelBase&) = default;
    DataModelBase& operator=(const DataModelBase&) = default;
    virtual void parse() {}

private:
    bool _initiated = false;
};
