namespace RibbonRoom;

/// <summary>The order in which popups open on the home screen.</summary>
public enum PopupPriority
{
    /// <summary>The popup follows a click, a win or a purchase of the player.</summary>
    RequestedByPlayer,
    News,
    Gift,

    /// <summary>The popup starts a tutorial, which leaves the home screen, so the daily gift comes first.</summary>
    Tutorial,
    Daily,
    Offer,
}
