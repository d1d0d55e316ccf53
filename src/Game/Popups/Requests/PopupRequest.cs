namespace RibbonRoom;

/// <summary>A popup that is due.</summary>
public sealed record PopupRequest(PopupPriority Priority, Action OpenPopup)
{
    /// <summary>Within a rank the smallest comes first; else as in <see cref="FeatureList"/>.</summary>
    public int OrderWithinPriority { get; init; }

    /// <summary>The topic of the lesson that follows. It comes when that may begin.</summary>
    public TutorialStepId Tutorial
    {
        get;
        init
        {
            field = value;
            if (value != TutorialStepId.None)
                Priority = PopupPriority.Lesson;
        }
    }

    /// <summary>Her tap, her win or her purchase leads to it, so it is never held back.</summary>
    public bool IsCausedByPlayer
    {
        get => field || Priority == PopupPriority.Hers;
        init;
    }

    /// <summary>On earlier days others took its place.</summary>
    public bool WasDelayedBefore { get; init; }

    public ScreenType RequiredScreen { get; init; } = ScreenType.Meta;

    /// <summary>By it a sitting knows the popup again.</summary>
    public object PopupKey { get; init; } = OpenPopup.Method;

    /// <param name="view">For a class with several views.</param>
    public static PopupRequest Create<T>(PopupPriority rank, Action<T> initialize, string? view = null)
        where T : BasePopup => new(rank, () => PopupManager.Open(initialize, view, isAutomatic: true)) { PopupKey = typeof(T) };
}

/// <summary>A feature with something to say by itself.</summary>
public interface IPopupHandler
{
    /// <summary>
    /// What is due now, by the record. Asked often, and before anything opens, so it changes nothing: the popup notes in the record that it
    /// was shown.
    /// </summary>
    PopupRequest? GetDuePopup();
}
