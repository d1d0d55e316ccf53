namespace RibbonRoom;

/// <summary>The priorities of popups that want to open on the home screen. The first one in this list is the most urgent.</summary>
public enum PopupPriority
{
    /// <summary>The popup follows a click, a win or a purchase of the player.</summary>
    RequestedByPlayer,
    News,
    Gift,

    /// <summary>Comes after <see cref="Gift"/>, because the tutorial leaves the home screen, where the gift popup opens.</summary>
    Tutorial,
    Daily,
    Offer,
}
