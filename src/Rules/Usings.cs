// Namespaces that the rules, the game, the workbench and the tests use everywhere.
global using ConfigSdk;
global using Groundwork;
global using Newtonsoft.Json;
global using RibbonRoom;
// Short names for code outside of the namespace RibbonRoom. Each group of events has a namespace of its own, which is written before the
// event, as in BoardEvents.LevelUpPopupOpening.
global using AnalyticsEvents = RibbonRoom.AnalyticsEvents;
global using BoardEvents = RibbonRoom.BoardEvents;
global using CounterKind = RibbonRoom.CollectableBoardItem.CollectableType;
global using CurrencyCounterEvents = RibbonRoom.CurrencyCounterEvents;
global using CustomerTaskEvents = RibbonRoom.CustomerTaskEvents;
global using EnergyMultiplierEvents = RibbonRoom.EnergyMultiplierEvents;
global using HomeScreenEvents = RibbonRoom.HomeScreenEvents;
global using ItemRewardConversionEvents = RibbonRoom.ItemRewardConversionEvents;
global using PlayerDataEvents = RibbonRoom.PlayerDataEvents;
