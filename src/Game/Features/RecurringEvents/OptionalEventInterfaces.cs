namespace RibbonRoom;

/// <summary>
/// An event whose points are the coins that the player gains. Completed tasks therefore show no separate flying points for the event.
/// </summary>
public interface IEventWithCoinsAsPoints
{
    /// <summary>Updates the points on the icon.</summary>
    void UpdateIconProgress();
}

/// <summary>An event with a currency of its own, which special offers can sell.</summary>
public interface IEventWithOwnCurrency
{
    int GetEventCurrencyAmount();

    void AddEventCurrency(int amount, string reason);

    bool DoesPlayerHaveEventCurrency();

    Sprite? GetEventCurrencySprite();
}

/// <summary>An event whose items fly to its icon when they are exchanged for points.</summary>
public interface IEventWithItemFlight
{
    string GetItemFlightViewName();
}

/// <summary>An event with a sprite for each step.</summary>
public interface IEventWithStepSprites
{
    Sprite? FindStepSprite(int stepNumber);
}

/// <summary>An event whose icon on the task strip is a figure, with a skin for each step.</summary>
public interface IEventWithAnimatedIcon
{
    string GetIconArtName();

    string GetIconSkinName();
}

/// <summary>An event whose icon reacts to hits of flying items.</summary>
public interface IEventWithIconReactingToItems
{
    /// <summary>Returns how strongly an item of this level hits the icon, or -1 if it has no effect.</summary>
    int GetItemHitStrength(int itemLevel);

    string? FindIconClipNameForItemHit(int hitStrength);

    /// <summary>Returns the name of the effect for an item that hits the icon of the given step.</summary>
    string GetItemHitEffectName(int stepNumber);

    string GetClaimableStepEffectName();
}

/// <summary>The occasions on which an event's special offer can open.</summary>
public enum EventOfferOpenReason
{
    MainPopupClose,
    EventCurrencyButton,
    NoCurrencyTriggerAuto,
    NoCurrencyTriggerTap,
}

public interface IRecurringEventOfferHandler
{
    void OpenEventOfferIfDue(RecurringEventHandlerBase recurringEvent, EventOfferOpenReason reason);

    bool HasOfferForEvent(RecurringEventHandlerBase recurringEvent) => false;
}
