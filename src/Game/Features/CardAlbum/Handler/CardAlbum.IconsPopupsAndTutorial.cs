/*
 * Decides from the album's state which icon, announcement popup and tutorial step the player gets.
 * The answers are worked out on each call from AlbumState, the manager's current album and the
 * saved flags. The start popup leads into the tutorial if it is not completed yet, and
 * OnTutorialFinished then starts the album, which has an effect only in the StartTime state.
 */
namespace RibbonRoom;

// The icons, tutorial and automatic popups of the album.
public sealed partial class CardAlbum : IFeatureWithIcons, IAutoPopupHandler, IFeatureWithTutorial
{
    /// <summary>
    /// The first step of the album's tutorial, or None if the player currently sees another album, which may share the tutorial.
    /// </summary>
    public TutorialStepId TutorialId => IsCurrentAlbum ? (TutorialStepId)Content.MainTutorialIndex : TutorialStepId.None;

    public bool IsTutorialCompleted => _player.IsTutorialStepCompleted(TutorialId);

    /// <summary>
    /// Without the IsCurrentAlbum check, an album that is not current would compare None with the
    /// active id, and would match if that is None too.
    /// </summary>
    public bool IsTutorialRunning => IsCurrentAlbum && Tutorials.ActiveFeatureTutorialId == TutorialId;

    public string TutorialTextTableName => TextTableNameInContentPack ?? "";

    public List<int> GetTutorialStepNumbers() => Content.SequentialTutorialIndexes;

    public override void OnTutorialFinished() => StartAlbum();

    /// <summary>
    /// The comparison with StartTime relies on the order of the enum: it covers StartTime, Active
    /// and Finished.
    /// </summary>
    public string? GetIconViewName(FeatureIconPosition position) =>
        position switch
        {
            FeatureIconPosition.AboveHomeButton when FlyingCards.Count > 0 => "CardAlbumBoardIcon",
            FeatureIconPosition.HomeBottom when IsCurrentAlbum && AlbumState >= CardAlbumState.StartTime => "CardAlbumIcon",
            _ => null,
        };

    /// <summary>
    /// The teaser and the almost-over popup stop being due once their saved flag is set. The start
    /// popup has no flag: it stays due until the state leaves StartTime.
    /// </summary>
    public PopupRequest? GetDuePopupRequest()
    {
        if (!IsCurrentAlbum)
            return null;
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

    private PopupRequest CreateStartPopupRequest() =>
        CreateAnnouncementPopupRequest<CardAlbumStartPopup>() with
        {
            TutorialAfterPopup = IsTutorialCompleted ? TutorialStepId.None : TutorialId,
        };

    private PopupRequest CreateAnnouncementPopupRequest<T>()
        where T : CardAlbumPopupBase =>
        PopupRequest.Create<T>(PopupPriority.News, popup => popup.Initialize(this)) with
        {
            // The album's ID keeps the same popup type of two albums apart.
            PopupKey = (ID, typeof(T)),
        };
}
