namespace VevazAzovaz.Popups;

/// <summary>How a request came to be; the first ordering key, smaller opens first.</summary>
public enum PopupOpeningType
{
    Click,
    ForceTrigger,
    Triggered,
    AutoPopup,
}

/// <summary>The second ordering key.</summary>
public enum PriorityLayer
{
    Default,
    NewUI,
    DiscoveryBox,
    Calendar,
    CardCollection,
    SeasonPass,
    IAPOffer,
    SegmentedDailyBundle,
    EndlessTreasure,
    OrlansSafe,
    DailyJackpot,
    DailyChallenge,
    BoardEvent,
    RecurringEvent,
}

/// <summary>A request's place among those of its opening type.</summary>
public record struct PriorityData(PriorityLayer PriorityLayer, PriorityOrder PriorityOrder);
