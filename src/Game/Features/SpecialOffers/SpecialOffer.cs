namespace RibbonRoom;

/// <summary>An offer that is running: as it was planned, and as the player has met it.</summary>
public readonly record struct SpecialOffer(SpecialOfferConfig Config, SpecialOfferEntity SavedOffer);

/// <summary>What led the player to an offer.</summary>
public enum SpecialOfferOpenReason
{
    None,
    AutoPopup,
    MetaIconClick,
    PopupIconClick,
    OutOfCurrencyAuto,
    OutOfCurrencyTap,
    PopupDismiss,
}
