/*
 * Answers what the home screen, the notifications, the tutorial and the automatic popups ask of an
 * album. The answers are worked out at each call from the album's state, config and saved flags,
 * and nothing is stored here. Several albums can exist at once, so icons at the bottom, tutorial
 * and popups depend on IsCurrentAlbum. For a player without the tutorial, the start popup's
 * request names it as the next step, and its end starts the album.
 */
namespace RibbonRoom;

// The icons, notifications, tutorial and automatic popups of the album.
public sealed partial class CardAlbum : IFeatureWithIcons, IAutoPopupHandler, ISystemNotificationHandler, IFeatureWithTutorial
{
    private const long MsPerHour = FeatureCalendar.MsPerHour,
        MsPerHalfHour = MsPerHour / 2,
        MsPerDay = FeatureCalendar.MsPerDay;

    /// <summary>
    /// The first step of the album's tutorial, or None if the player currently sees another album, which may share the tutorial.
    /// </summary>
    public TutorialStepId TutorialId => IsCurrentAlbum ? (TutorialStepId)Content.MainTutorialIndex : TutorialStepId.None;

    public bool IsTutorialCompleted => _player.IsTutorialStepCompleted(TutorialId);

    /// <summary>
    /// Without the first condition, an album that is not current would count as running whenever
    /// the active id is None, since its own TutorialId is None too.
    /// </summary>
    public bool IsTutorialRunning => IsCurrentAlbum && TutorialController.Instance.ActiveFeatureTutorialId == TutorialId;

    public string TutorialTextTableName => TextTableNameInContentPack ?? "";

    public List<int> GetTutorialStepNumbers() => Content.SequentialTutorialIndexes;

    /// <summary>
    /// The album starts here for players who are led through the tutorial.
    /// </summary>
    public override void OnTutorialFinished() => StartAlbum();

    /// <summary>
    /// Null means no icon at that position. The icon above the home button exists only while cards
    /// fly to it. The comparison with StartTime includes every later state, so it depends on the
    /// order of the enum.
    /// </summary>
    public string? GetIconViewName(FeatureIconPosition position) =>
        position switch
        {
            FeatureIconPosition.AboveHomeButton when FlyingCards.Count > 0 => "CardAlbumBoardIcon",
            FeatureIconPosition.HomeBottom when IsCurrentAlbum && AlbumState >= CardAlbumState.StartTime => "CardAlbumIcon",
            _ => null,
        };

    public bool HasNotificationToSchedule() =>
        _content.IsAvailable
        // Players below the unlock level would not understand these notifications.
        && (IsStarted || _player.User.Level >= AlbumConfig.UnlockLevel)
        && AlbumState != CardAlbumState.Finished;

    /// <summary>
    /// Matches the indexes 0 to 6 in GetNotificationTimeInUnixSeconds. An index beyond them would
    /// get the time 0, so change both together.
    /// </summary>
    public int GetNotificationCount() => 7;

    public string GetNotificationTitleKey(int index) => $"key_notif_title_{index}";

    public string GetNotificationDescriptionKey(int index) => $"key_notif_desc_{index}";

    public string GetNotificationTitle(int notificationIndex) => GetAlbumText(GetNotificationTitleKey(notificationIndex));

    public string GetNotificationDescription(int notificationIndex) => GetAlbumText(GetNotificationDescriptionKey(notificationIndex));

    /// <summary>
    /// The config's times are in milliseconds, and the division at the end applies to every case.
    /// Index 0 is 12.5 hours after the start, which adds 45,000 seconds. Index 5 is three days
    /// before the end plus half an hour, so 71.5 hours remain; index 6 leaves 8.5 hours, as its
    /// half hour is subtracted.
    /// </summary>
    public long GetNotificationTimeInUnixSeconds(int notificationIndex) =>
        notificationIndex switch
        {
            0 => AlbumConfig.StartTime + 12 * MsPerHour + MsPerHalfHour,
            1 => AlbumConfig.EndTime - 25 * MsPerDay + MsPerHalfHour,
            2 => AlbumConfig.EndTime - 21 * MsPerDay + MsPerHalfHour,
            3 => AlbumConfig.EndTime - 14 * MsPerDay + MsPerHalfHour,
            4 => AlbumConfig.EndTime - 7 * MsPerDay + MsPerHalfHour,
            5 => AlbumConfig.EndTime - 3 * MsPerDay + MsPerHalfHour,
            6 => AlbumConfig.EndTime - 8 * MsPerHour - MsPerHalfHour,
            _ => 0,
        } / 1000;

    /// <summary>
    /// Returns the tag of the album's notifications. It contains the album's id, because two albums can have notifications at the same
    /// time.
    /// </summary>
    public string GetNotificationKeyPrefix() => $"{ReportedRewardReasonPrefix}{ID}_";

    public bool UsesLocalTimeForNotifications() => false;

    /// <summary>
    /// Returns at most one request, or null if nothing is due. Teaser and last call are due until
    /// their flag is set in the album's entity. The start popup has no flag and stays due until the
    /// album leaves the state StartTime.
    /// </summary>
    public PopupRequest? GetDuePopupRequest()
    {
        if (!IsCurrentAlbum)
            return null;
        // Matters in the state Active alone. At exactly AlmostEndTime the last call is not yet
        // due.
        var isAlmostOver = DateUtils.GetCurrentUnixMilliseconds() > AlbumConfig.AlmostEndTime;
        return AlbumState switch
        {
            CardAlbumState.ActiveEligiblyOnlyTeaser when !AlbumEntity.IsTeaserShown =>
                CreateAnnouncementPopupRequest<CardAlbumTeaserPopup>(),
            CardAlbumState.StartTime => CreateStartPopupRequest(),
            CardAlbumState.Active when isAlmostOver && !AlbumEntity.IsAlmostFinishShown =>
                CreateAnnouncementPopupRequest<CardAlbumAlmostFinishedPopup>(),
            _ => null,
        };
    }

    /// <summary>
    /// Extends the common request by the tutorial that follows the popup, or by None if the player
    /// has completed it.
    /// </summary>
    private PopupRequest CreateStartPopupRequest() =>
        CreateAnnouncementPopupRequest<CardAlbumStartPopup>() with
        {
            TutorialAfterPopup = IsTutorialCompleted ? TutorialStepId.None : TutorialId,
        };

    private PopupRequest CreateAnnouncementPopupRequest<T>()
        where T : CardAlbumPopupBase =>
        PopupRequest.Create<T>(PopupPriority.News, popup => popup.Initialize(this)) with
        {
            // Album and popup type together form the key, so the same popup of two albums, or two
            // popups of one album, count as different requests.
            PopupKey = (ID, typeof(T)),
        };
}
