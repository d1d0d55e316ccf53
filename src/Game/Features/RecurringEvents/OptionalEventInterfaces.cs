namespace RibbonRoom;

/// <summary>An event whose points are paid at once, so that none fly out of a finished task.</summary>
public interface ICollectableCurrencyHandler
{
    void OnCurrencyCollected(int amount, string reason);

    /// <summary>The icon may show what was collected.</summary>
    void UpdateIconProgress();
}

/// <summary>An event whose points are the coins that the player gains.</summary>
public interface ICoinCurrencyHandler : ICollectableCurrencyHandler;

/// <summary>An event with a currency of its own, which can also be bought.</summary>
public interface IEventCurrencyHandler
{
    int GetEventCurrencyAmount();

    void AddEventCurrency(int amount, string reason);

    bool HasEventCurrency();

    Sprite? GetEventCurrencySprite();
}

/// <summary>An event whose currency items fly to its icon when they are cashed in.</summary>
public interface ICurrencyFlightHandler
{
    /// <summary>The view of the <see cref="CurrencyItemFlight"/>.</summary>
    string GetCurrencyFlightViewName();
}

/// <summary>An event with a picture for each step.</summary>
public interface IStepImageHandler
{
    Sprite? FindStepSprite(int rewardId);
}

/// <summary>An event whose strip icon is a figure, with a skin for each step.</summary>
public interface IFigureIconHandler
{
    /// <summary>The name of the figure.</summary>
    string GetIconFigureName();

    string GetIconSkinName();
}

/// <summary>An event whose icon reacts to what hits it.</summary>
public interface IIconHitEffectHandler
{
    /// <summary>-1 for an item level that shakes nothing.</summary>
    int GetHitStrength(int itemLevel);

    string? FindHitAnimationName(int hitStrength);

    /// <summary>The effect of a hit on the icon of a step.</summary>
    string GetHitEffectName(int rewardId);

    /// <summary>The effect with which the step becomes claimable.</summary>
    string GetClaimableEffectName();
}

/// <summary>When an event's offer may come.</summary>
public enum SpecialOfferOccasion
{
    MainPopupClose,
    EventCurrencyButton,
    NoCurrencyTriggerAuto,
    NoCurrencyTriggerTap,
}

/// <summary>Sells things for events.</summary>
public interface IRecurringEventOfferHandler
{
    void OpenOfferIfDue(RecurringEventHandlerBase recurringEvent, SpecialOfferOccasion occasion);

    /// <summary>An offer runs that the event's popup may show a button for.</summary>
    bool HasOffer(RecurringEventHandlerBase recurringEvent) => false;
}
