namespace RibbonRoom;

/// <summary>
/// The values of a program session that belong to the player. They survive a restart of the game, but begin anew when another player logs in.
/// </summary>
public sealed class PlayerSession
{
    public readonly AutoPopupRules AutoPopupRules = new();

    public readonly Dictionary<Type, DateTime> LastShownTimesByPopup = [];

    /// <summary>The main steps of the tutorial topics that the player has dismissed. See <see cref="TutorialTopics"/>.</summary>
    public readonly HashSet<TutorialStepId> DismissedTutorialTopics = [];

    public int AddedShortTaskCount;

    public bool WasBoardOpened;
}
