namespace RibbonRoom;

/// <summary>The priorities of popups that want to open on the home screen. The first one in this list is the most urgent.</summary>
public enum PopupPriority
{
    /// <summary>The popup follows a click, a win or a purchase of the player.</summary>
    RequestedByPlayer,
    News,
    Gift,

    /// <summary>Comes after the daily gift, because the tutorial leaves the home screen.</summary>
    Tutorial,
    Daily,
    Offer,
}
