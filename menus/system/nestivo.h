#pragma once

class IEnum;

// The names of the virtual machines. This function fetches nothing: it has the names that another user of the
// list has fetched. Null while no menu declares the list.
IEnum* nestivoMap();
