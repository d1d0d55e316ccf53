namespace RibbonRoom;

/// <summary>An active offer: its configuration and its saved state.</summary>
public readonly record struct SpecialOffer(SpecialOfferConfig Config, SpecialOfferEntity SavedOffer);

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
