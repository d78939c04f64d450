#pragma once

#include "gen/slots/kit/valueslot.h"
#include "values/convertors/mac.h"

// MAC addresses, which travel as raw bytes.

// In a new record all six bytes are 0, or the byte given to `def`; with randomDefault the address is random.
class SMACAddress : public AValueSlot<vector<unsigned char>> {
public:
    SMACAddress& id(nv::raw_id field);
    SMACAddress& def(unsigned char everyByte);
    SMACAddress& randomDefault();
    void setDefault(unsigned char everyByte) { def(everyByte); }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    int getFieldWidth() override { return 9; }

    bool required = false; // 00:00:00:00:00:00 is refused

protected:
    vector<unsigned char> initial() override;

private:
    unsigned char defaultByte = 0;
    bool startsRandom = false;
};

class SMACAddressAndMask : public AValueSlot<MacAndMask> {
public:
    SMACAddressAndMask& id(nv::raw_id address, nv::raw_id mask);

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    int getFieldWidth() override { return 15; }
};

SMACAddress& smacAddress(const char* name = nullptr);
SMACAddressAndMask& smacAddressAndMask(const char* name = nullptr);
