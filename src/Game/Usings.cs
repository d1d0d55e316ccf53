// Namespaces that the game, the workbench and the tests use everywhere.
global using ConfigSdk;
global using Groundwork;
global using Newtonsoft.Json;
global using RibbonRoom;
global using CounterKind = RibbonRoom.CollectableBoardItem.CollectableType;
