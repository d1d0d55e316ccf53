// What the game, the workbench and the tests see everywhere.
global using ConfigSdk;
global using Groundwork;
global using Newtonsoft.Json;
global using RibbonRoom;
global using CounterKind = RibbonRoom.BoardItemCollectable.CollectableType;
