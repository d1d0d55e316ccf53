namespace RibbonRoom;

public sealed record PopupRequest(PopupPriority Priority, Action OpenPopup)
{
    /// <summary>
    /// The order among requests with the same priority, the lowest first. If it is equal too, the order in <see cref="FeatureList"/>
    /// decides.
    /// </summary>
    public int OrderWithinPriority { get; init; }

    /// <summary>The tutorial that follows the popup. The popup does not open until this tutorial can start.</summary>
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

    /// <summary>
    /// True if the popup was due on an earlier day, but could not open because of the limit for automatic popups. The first popups of the
    /// safe and of the treasure trail always count as delayed.
    /// </summary>
    public bool WasDelayedFromEarlierDay { get; init; }

    /// <summary>True if the popup introduces an event or feature that the player's current level has unlocked.</summary>
    public bool IsFeatureUnlockedByCurrentLevel { get; init; }

    /// <summary>True if the popup invites the player to an event that ends within a day.</summary>
    public bool IsEventEndingSoon { get; init; }

    public ScreenType RequiredScreen { get; init; } = ScreenType.Meta;

    /// <summary>Identifies the popup. Popups with the same key open automatically only once per play session.</summary>
    public object PopupKey { get; init; } = OpenPopup.Method;

    /// <summary>Creates a request that opens no popup, but a tutorial that points at an icon of the home screen.</summary>
    /// <param name="target">The icon's button, if the step cannot find it itself.</param>
    public static PopupRequest CreateForIconTutorial(TutorialStepId step, object? target = null) =>
        new(PopupPriority.Tutorial, () => Tutorials.RequestStep(step, target)) { TutorialAfterPopup = step, PopupKey = step };

    public static PopupRequest Create<T>(PopupPriority priority, Action<T> initialize, string? viewName = null)
        where T : BasePopup => new(priority, () => PopupManager.Open(initialize, viewName, isAutomatic: true)) { PopupKey = typeof(T) };
}

/// <summary>A feature or service that can open popups automatically.</summary>
public interface IAutoPopupHandler
{
    /// <summary>
    /// Returns a request for the popup that is due, or null if there is none. Called often, so it must not change anything.
    /// </summary>
    PopupRequest? GetDuePopupRequest();
}
