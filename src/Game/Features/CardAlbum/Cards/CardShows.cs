/*
 * Defines how a full page and a full album are celebrated. CardPageLook and CardAlbumLook hold the
 * album and set the ribbon, and their CreateBehavior hands a sound, a text and a picture callback
 * to CardShow. CardShow creates the stage in PlayFirstTapAnimation, lets the callback fill it, and
 * then passes control to the base animation.
 */
namespace RibbonRoom;

/// <summary>A full page is celebrated under its own picture.</summary>
public sealed record CardPageLook : RewardsShowOptions
{
    private readonly CardCollectionHandler _album;
    private readonly int _categoryID;

    public CardPageLook(CardCollectionHandler album, int categoryID)
    {
        (_album, _categoryID) = (album, categoryID);
        (Ribbon, Title) = (HeaderAnimationType.Red2, "key_congrats");
    }

    /// <summary>
    /// The callback captures the album and category and creates the tile only when CardShow calls
    /// it with the stage's Picture node as parent.
    /// </summary>
    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaPopup view, ShowRequest request) =>
        new CardShow(
            view,
            request,
            SoundController.Sounds.CardCollectionCategoryCompleted,
            _album.Text($"key_category_{_categoryID}_solved"),
            stage => Views.Create<CardCollectionAlbumCategoryIcon>(nameof(CardCollectionAlbumCategoryIcon), stage).Show(_album, _categoryID)
        );
}

/// <summary>The full book needs no ribbon.</summary>
public sealed record CardAlbumLook : RewardsShowOptions
{
    private readonly CardCollectionHandler _album;

    public CardAlbumLook(CardCollectionHandler album)
    {
        _album = album;
        Ribbon = HeaderAnimationType.None;
    }

    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaPopup view, ShowRequest request) =>
        new CardShow(
            view,
            request,
            SoundController.Sounds.CardCollectionAlbumCompletedShort,
            _album.Text("key_album_complete_info"),
            stage => Views.Create("CardBookShow", stage)
        );
}

/// <summary>A show with a picture that lands above the rewards, and a line of text.</summary>
public sealed class CardShow(
    RewardsShowAreaPopup view,
    ShowRequest request,
    SoundController.Sounds sound,
    string text,
    Action<Node> createPicture
) : EmptyAnimationBehavior(view, request)
{
    /// <summary>
    /// Subtracted from the Y of the rewards' parent, which places them below the picture and text.
    /// </summary>
    private const float RewardsLower = 430;
    /// <summary>
    /// The most prizes that still go with the large stage: 6 use CardShowStage, 7 use
    /// CardShowStageSmall.
    /// </summary>
    private const int TwoRows = 6;

    protected override async Task PlayFirstTapAnimation()
    {
        // Shifts from wherever the parent stands, so this method should run once per view.
        View.MovingAnimationParent.AnchoredPosition -= new Vector2(0, RewardsLower);
        var stage = Views.Create(Prizes.Count > TwoRows ? "CardShowStageSmall" : "CardShowStage", View.Stage.Node);
        // Picture and Text are looked up by name, so renaming either node in one of the two stage
        // views breaks the show.
        createPicture(stage.Find("Picture")!);
        stage.Find("Text")!.Get<Label>()!.Text = text;
        SoundRaiser.Raise(sound);
        // The stamp runs alongside the base animation; awaiting it would hold the rewards back
        // until it ends.
        _ = AnimationLoop.Named("CardStamp").StartAnim(stage);
        await base.PlayFirstTapAnimation();
    }
}
