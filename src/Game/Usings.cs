// Namespaces that the game, the workbench and the tests use everywhere.
global using ConfigSdk;
global using Groundwork;
global using Newtonsoft.Json;
global using RibbonRoom;
// Short names for code outside of the namespace RibbonRoom. Each group of events has a namespace of its own, which is written before the
// event, as in BoardEvents.ItemSold.
global using AnalyticsEvents = RibbonRoom.AnalyticsEvents;
global using BoardEvents = RibbonRoom.BoardEvents;
global using CounterKind = RibbonRoom.CollectableBoardItem.CollectableType;
global using CustomerTaskEvents = RibbonRoom.CustomerTaskEvents;
global using EnergyMultiplierEvents = RibbonRoom.EnergyMultiplierEvents;
global using HomeScreenEvents = RibbonRoom.HomeScreenEvents;
global using ItemRewardConversionEvents = RibbonRoom.ItemRewardConversionEvents;
global using PlayerDataEvents = RibbonRoom.PlayerDataEvents;
global using PurchaseEvents = RibbonRoom.PurchaseEvents;
global using RecurringEvent = RibbonRoom.RecurringEvent;
global using ScreenChangeEvents = RibbonRoom.ScreenChangeEvents;
global using ScreenEvents = RibbonRoom.ScreenEvents;
global using ShopShelfEvents = RibbonRoom.ShopShelfEvents;
global using SpecialTaskEvents = RibbonRoom.SpecialTaskEvents;
global using SplashScreenEvents = RibbonRoom.SplashScreenEvents;
