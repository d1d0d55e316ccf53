// Short names for groups of events that only the game raises. Those of the rules are in src/Rules/Usings.cs.
global using PurchaseEvents = RibbonRoom.PurchaseEvents;
global using RecurringEvent = RibbonRoom.RecurringEvent;
global using ScreenChangeEvents = RibbonRoom.ScreenChangeEvents;
global using ScreenEvents = RibbonRoom.ScreenEvents;
global using ShopShelfEvents = RibbonRoom.ShopShelfEvents;
global using SpecialTaskEvents = RibbonRoom.SpecialTaskEvents;
global using SplashScreenEvents = RibbonRoom.SplashScreenEvents;
