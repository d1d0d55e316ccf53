namespace RibbonRoom;

/// <summary>A popup that is due.</summary>
public sealed record PopupRequest(PopupPriority Rank, Action Open)
{
    /// <summary>Within a rank the smallest comes first; else as in <see cref="FeatureList"/>.</summary>
    public int Order { get; init; }

    /// <summary>The topic of the lesson that follows. It comes when that may begin.</summary>
    public TutorialIndex Lesson
    {
        get;
        init => (field, Rank) = (value, value == TutorialIndex.None ? Rank : PopupPriority.Lesson);
    }

    /// <summary>Her tap, her win or her purchase leads to it, so it is never held back.</summary>
    public bool IsHers
    {
        get => field || Rank == PopupPriority.Hers;
        init;
    }

    /// <summary>On earlier days others took its place.</summary>
    public bool IsLate { get; init; }

    public ScreenType Screen { get; init; } = ScreenType.Meta;

    /// <summary>By it a sitting knows the popup again.</summary>
    public object Key { get; init; } = Open.Method;

    /// <param name="view">For a class with several views.</param>
    public static PopupRequest For<T>(PopupPriority rank, Action<T> initialize, string? view = null)
        where T : BasePopup => new(rank, () => PopupManager.Open(initialize, view, byItself: true)) { Key = typeof(T) };
}

/// <summary>A feature with something to say by itself.</summary>
public interface IPopupHandler
{
    /// <summary>
    /// What is due now, by the record. Asked often, and before anything opens, so it changes nothing: the popup notes in the record that it
    /// was shown.
    /// </summary>
    PopupRequest? GetPopup();
}
