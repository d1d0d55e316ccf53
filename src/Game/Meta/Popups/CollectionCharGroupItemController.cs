/*
 * Shows one character of the collection on a recycled list item and handles its taps.
 * OnScrollRecycle takes the character from the model, compares her level with the player's
 * MetaLevel and sets texts, progress and figure accordingly. The level it stores is what a later
 * tap on the visit button uses. Visit is static because DownloadCharPopup also calls it, once the
 * missing content has arrived.
 */
namespace RibbonRoom;

/// <summary>A character's card: finished and open to visits, in progress, or still locked. It turns over to tell her story.</summary>
public sealed class CollectionCharGroupItemController : BaseRecycleScrollItem
{
    private static readonly Color LockedBackground = Color.Parse("#D9C6D6");

    public Node CharacterParent = null!,
        ComingSoonParent = null!;
    public Node Facts = null!,
        Info = null!,
        LockIcon = null!,
        VisitButton = null!,
        CompletedPanel = null!;
    public Picture Background = null!,
        InfoIcon = null!;
    public Figure Profile = null!;
    public Label EpisodeText = null!,
        NameText = null!,
        InfoTitle = null!,
        InfoText = null!;
    public ProgressBar Progress = null!;

    private int _level;

    /// <summary>
    /// The model must be a CollectionCharModel. One without a character stands for more to come,
    /// and then only the two parents and the node's name are set.
    /// </summary>
    public override void OnScrollRecycle(int index, BaseRecycleScrollModel model)
    {
        var character = ((CollectionCharModel)model).MetaCharacterData;
        CharacterParent.SetActive(character != null);
        ComingSoonParent.SetActive(character == null);
        Node.Name = $"Card{_level = character?.Level ?? 0}";
        if (character == null)
            return;

        var (meta, data) = (CurrentGame.Player!.Meta, MasterController.Instance.MainBoardData.MetaData);
        var (done, total) = data.GetProgress(meta, _level);
        // Both are false for the character in progress, whose level equals MetaLevel. At MetaLevel
        // 3, level 2 is past and level 4 is future.
        var (isPast, isFuture) = (_level < meta.MetaLevel, _level > meta.MetaLevel);
        var staging = data.GetCharacterData(_level)!;
        (EpisodeText.Text, NameText.Text) = (character.GetEpisode(), character.GetName());
        (InfoTitle.Text, InfoText.Text) = (character.GetStoryTitle(), character.GetStoryText());
        LockIcon.SetActive(isFuture);
        VisitButton.SetActive(isPast);
        // Also shown for the current character between her last task and the rise of MetaLevel,
        // for example at 5 of 5 tasks.
        CompletedPanel.SetActive(isPast || done == total);
        Progress.Node.SetActive(!isPast && !isFuture);
        Progress.Initialize(total, done);
        Progress.SetText(done, total);

        // Before her turn she has no saved choices, so the profile's picture stands in for the
        // outfit and posture.
        var picture = isFuture
            ? character.MetaCollectionUncompleteCharacterProfile
            : staging.GetPicture(data.GetOutfit(meta, _level), data.GetPosture(meta, _level));
        picture.ShowOn(Profile);
        Profile.Saturation = isFuture ? 0.15f : 1;
        Background.Color = isFuture ? LockedBackground : character.MetaCollectionBackground;
        // The item may come back with the last character's story still open, so it is closed here.
        ShowInfo(false);
    }

    public void OnInfoButtonClicked() => ShowInfo(!Info.Active);

    public void OnVisitClicked()
    {
        // Without the content the popup gets the level and isVisit, downloads the character and
        // then calls Visit itself.
        if (ContentDownloader.IsValidToOpenCharacter(_level))
            Visit(_level);
        else
            PopupManager.Open<DownloadCharPopup>(popup => popup.Initialize(_level, isVisit: true));
    }

    public static void Visit(int level)
    {
        ScreenInput.BeginScreenChange();
        SceneController.Instance?.MetaContextService?.Visit(level);
    }

    /// <summary>
    /// Info and Facts are switched together so that just one side shows, and the icon offers the
    /// way back.
    /// </summary>
    private void ShowInfo(bool open)
    {
        Info.SetActive(open);
        Facts.SetActive(!open);
        InfoIcon.Sprite = Sprite.Get(open ? "close-button" : "info");
    }
}
