/*
 * Builds the reward presentations for a full page and for the full album. Each options record
 * keeps its album and, in CreatePresentation, passes its own sound, text and picture callback to a
 * shared CardAlbumRewardPresentation. The callback does not run there but in PlayFirstStep, once
 * the stage that will hold the picture exists.
 */
namespace RibbonRoom;

/// <summary>Options for showing the rewards of a full page.</summary>
public sealed record CardPageRewardPresentationOptions : RewardPresentationOptions
{
    private readonly CardAlbum _album;
    private readonly int _pageId;

    public CardPageRewardPresentationOptions(CardAlbum album, int categoryID)
    {
        _album = album;
        _pageId = categoryID;
        RibbonColor = RibbonColor.Red2;
        TitleKey = "key_congrats";
    }

    /// <summary>
    /// The picture is a page tile without progress, so the page ID is enough and no card counts are
    /// read. The text has the same key as the story on the completed page.
    /// </summary>
    public override RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
        new CardAlbumRewardPresentation(
            view,
            request,
            SoundController.Sounds.CardCollectionCategoryCompleted,
            _album.GetAlbumText($"key_category_{_pageId}_solved"),
            stage => ViewFactory.Create<CardAlbumPageTile>(nameof(CardAlbumPageTile), stage).ShowPagePictureAndName(_album, _pageId)
        );
}

/// <summary>Options for showing the rewards of the full album, without a ribbon.</summary>
public sealed record CardAlbumRewardPresentationOptions : RewardPresentationOptions
{
    private readonly CardAlbum _album;

    public CardAlbumRewardPresentationOptions(CardAlbum album)
    {
        _album = album;
        RibbonColor = RibbonColor.None;
    }

    public override RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
        new CardAlbumRewardPresentation(
            view,
            request,
            SoundController.Sounds.CardCollectionAlbumCompletedShort,
            _album.GetAlbumText("key_album_complete_info"),
            stage => ViewFactory.Create("CardBookShow", stage)
        );
}

/// <summary>Shows rewards under a picture and a line of text.</summary>
public sealed class CardAlbumRewardPresentation(
    RewardPresentationPopup view,
    RewardPresentationRequest request,
    SoundController.Sounds sound,
    string text,
    Action<Node> createPicture
) : ChestlessRewardPresentation(view, request)
{
    private const float RewardsOffsetY = 430;
    /// <summary>
    /// Six rewards still get the normal stage; the seventh switches to the small one.
    /// </summary>
    private const int MaxRewardsInTwoRows = 6;

    protected override async Task PlayFirstStep()
    {
        // The move is relative to the current position, so running this step twice on one popup
        // would lower the rewards by 860.
        Popup.RewardsParent.AnchoredPosition -= new Vector2(0, RewardsOffsetY);
        var stage = ViewFactory.Create(
            Rewards.Count > MaxRewardsInTwoRows ? "CardShowStageSmall" : "CardShowStage",
            Popup.ContentGroup.Node
        );
        // Both stage views need descendants with the names Picture and Text, the second with a
        // Label. The "!" only silences the compiler and checks nothing.
        createPicture(stage.FindDescendant("Picture")!);
        stage.FindDescendant("Text")!.GetComponent<Label>()!.Text = text;
        SoundEffects.Play(sound);
        // Not awaited, so the base step begins while the stage is still being stamped on.
        _ = AnimationPreset.GetByName("CardStamp").StartAnimation(stage);
        await base.PlayFirstStep();
    }
}
