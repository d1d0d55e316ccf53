namespace RibbonRoom;

public sealed record PopupRequest(PopupPriority Priority, Action OpenPopup)
{
    /// <summary>
    /// The order among requests with the same priority, the lowest first. Equal values keep the order of <see cref="FeatureList"/>.
    /// </summary>
    public int OrderWithinPriority { get; init; }

    /// <summary>The tutorial that follows the popup. The popup waits until this tutorial can start.</summary>
    public TutorialStepId TutorialAfterPopup
    {
        get;
        init
        {
            field = value;
            if (value != TutorialStepId.None)
                Priority = PopupPriority.Tutorial;
        }
    }

    /// <summary>True if a click, a win or a purchase of the player led to the popup. Such popups are never delayed.</summary>
    public bool IsCausedByPlayer
    {
        get => field || Priority == PopupPriority.RequestedByPlayer;
        init;
    }

    /// <summary>True if the popup could not open on an earlier day because others took its place.</summary>
    public bool WasDelayedBefore { get; init; }

    public ScreenType RequiredScreen { get; init; } = ScreenType.Meta;

    /// <summary>Identifies the popup, so that it opens only once per play session.</summary>
    public object PopupKey { get; init; } = OpenPopup.Method;

    /// <param name="view">The view's name, for popup classes with several views.</param>
    public static PopupRequest Create<T>(PopupPriority rank, Action<T> initialize, string? view = null)
        where T : BasePopup => new(rank, () => PopupManager.Open(initialize, view, isAutomatic: true)) { PopupKey = typeof(T) };
}

/// <summary>A feature or service that can open popups automatically.</summary>
public interface IPopupHandler
{
    /// <summary>
    /// Returns the popup that is due, or null. Called often, so it must not change anything. The popup itself saves that it was shown.
    /// </summary>
    PopupRequest? GetDuePopupRequest();
}
