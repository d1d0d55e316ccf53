/*
 * Answers what the rest of the game asks an album about: which icon to show, which popup to open
 * at home, when to remind the player and which lesson to teach. Each answer is worked out anew
 * from the clock, the player's level and the record, so no result is stored here. Icons in the
 * home bar, popups and the lesson need IsShown, which the manager settles in Look. Reminders do
 * not, so an album can schedule its own while another one is on show.
 */
namespace RibbonRoom;

// The album's icons, reminders, and what it has to say by itself at home.
public sealed partial class CardCollectionHandler : IFeatureIconHandler, IPopupHandler, INotificationHandler, ITutorialHandler
{
    private const long Hour = FeatureCalendarResolver.MsPerHour,
        Day = FeatureCalendarResolver.MsPerDay;

    /// <summary>Albums may share a lesson: it is that of the one she sees.</summary>
    public TutorialIndex TutorialIndex => IsShown ? (TutorialIndex)Content.MainTutorialIndex : TutorialIndex.None;

    public bool IsTutorialCompleted => _player.IsTutorialStepCompleted(TutorialIndex);

    public bool IsTutorialRunning => IsShown && TutorialController.Instance.SequentialMainIndex == TutorialIndex;

    public string TutorialTextTable => LocalizationTableName ?? "";

    public List<int> GetSequentialTutorialIndexes() => Content.SequentialTutorialIndexes;

    /// <summary>
    /// StartCollection returns unless the state is StartTime, so a lesson that ends during a
    /// running album changes nothing.
    /// </summary>
    public override void OnTutorialFinished() => StartCollection();

    /// <summary>
    /// The comparison relies on the order of CardCollectionState: StartTime, Active and Finished
    /// pass, a teaser does not.
    /// </summary>
    public string? GetIconView(FeatureIconPosition place) =>
        place switch
        {
            FeatureIconPosition.AboveHomeButton when FlyingCards.Count > 0 => "CardCollectionBoardClaimIconController",
            FeatureIconPosition.HomeBottom when IsShown && CollectionState >= CardCollectionState.StartTime => "CardAlbumIcon",
            _ => null,
        };

    public bool IsNotificationAvailable() =>
        _content.IsHere
        // They speak of packs and stars.
        && (IsStarted || _player.User.Level >= Album.UnlockLevel)
        && CollectionState != CardCollectionState.Finished;

    /// <summary>
    /// Matches the indexes 0 to 6 that GetDateScheduledSeconds knows; change both together.
    /// </summary>
    public int GetNotificationCount() => 7;

    public string GetTitleKey(int index) => $"key_notif_title_{index}";

    public string GetDescKey(int index) => $"key_notif_desc_{index}";

    public string GetTitle(int index) => Text(GetTitleKey(index));

    public string GetDesc(int index) => Text(GetDescKey(index));

    /// <summary>
    /// The division applies to the whole switch, turning milliseconds into seconds. Index 0 falls
    /// 12.5 hours after the start, index 6 falls 8.5 hours before the end, and an unknown index
    /// gives 0.
    /// </summary>
    public long GetDateScheduledSeconds(int index) =>
        index switch
        {
            0 => Album.StartTime + 12 * Hour + Hour / 2,
            1 => Album.EndTime - 25 * Day + Hour / 2,
            2 => Album.EndTime - 21 * Day + Hour / 2,
            3 => Album.EndTime - 14 * Day + Hour / 2,
            4 => Album.EndTime - 7 * Day + Hour / 2,
            5 => Album.EndTime - 3 * Day + Hour / 2,
            6 => Album.EndTime - 8 * Hour - Hour / 2,
            _ => 0,
        } / 1000;

    /// <summary>The next album reminds of itself beside this one.</summary>
    public string GetTag() => $"{TriggerHeader}{ID}_";

    public bool IsUseUTC() => false;

    /// <summary>
    /// AlbumEntity can be read here because a shown album has been through Open, which creates a
    /// missing record.
    /// </summary>
    public PopupRequest? GetPopup() =>
        !IsShown ? null
        : IsActive
            ? !AlbumEntity.IsAlmostFinishShown && DateUtils.CurrentMillisecond() > Album.AlmostEndTime
                    ? News<CardCollectionAlmostFinishedPopup>()
                : null
        : CollectionState == CardCollectionState.StartTime
            ? News<CardCollectionStartPopup>() with
            {
                Lesson = IsTutorialCompleted ? TutorialIndex.None : TutorialIndex,
            }
        : CollectionState == CardCollectionState.ActiveEligiblyOnlyTeaser && !AlbumEntity.IsTeaserShown ? News<CardCollectionTeaserPopup>()
        : null;

    /// <summary>
    /// The key pairs album and popup type, so requests of two albums, or of two kinds, never share
    /// one.
    /// </summary>
    private PopupRequest News<T>()
        where T : CardCollectionPopup => PopupRequest.For<T>(PopupPriority.News, popup => popup.Initialize(this)) with { Key = (ID, typeof(T)) };
}
