/*
 * Fills one recycled card of the character collection from its list entry and reacts to taps on
 * it. OnRowShown picks between the character and the announcement of more to come, and
 * ShowCharacter compares the character's level with the player's MetaLevel to tell finished,
 * current and locked apart. The taps rely on the level that the last OnRowShown stored. A visit
 * starts at once if the content is there, and otherwise goes through the download popup.
 */
namespace RibbonRoom;

/// <summary>
/// The card of a character, whose makeover is finished, in progress or still locked. The back of the card tells the character's story.
/// </summary>
public sealed class CharacterCard : RecyclingListCell
{
    private static readonly Color LockedBackgroundColor = Color.Parse("#D9C6D6");

    public Node CharacterPanel = null!,
        ComingSoonPanel = null!;
    public Node FrontSide = null!,
        StoryPanel = null!,
        LockIcon = null!,
        VisitButton = null!,
        CompletedPanel = null!;
    public Picture Background = null!,
        StoryButtonIcon = null!;
    public Figure CharacterFigure = null!;
    public Label EpisodeText = null!,
        NameText = null!,
        StoryTitleText = null!,
        StoryText = null!;
    public ProgressBar TaskProgressBar = null!;

    /// <summary>
    /// The level of the character on the card, or 0 while the card announces more to come.
    /// </summary>
    private int _characterLevel;

    public override void OnRowShown(int index, RecyclingListRowModel model)
    {
        var character = ((CharacterCardListEntry)model).Character;
        CharacterPanel.SetActive(character != null);
        ComingSoonPanel.SetActive(character == null);
        _characterLevel = character?.CharacterLevel ?? 0;
        Node.Name = $"Card{_characterLevel}";
        if (character != null)
            ShowCharacter(character);
    }

    /// <summary>
    /// The card may have shown another character before, so each part is set in both directions, on
    /// as well as off.
    /// </summary>
    private void ShowCharacter(CharacterProfile character)
    {
        var meta = CurrentGame.Player!.Meta;
        var makeoverData = CurrentGame.MainBoardData.MakeoverData;
        // A level below MetaLevel is finished, the level equal to it is in progress, and a level
        // above it is locked: at MetaLevel 5, card 4 can be visited and card 6 is locked.
        var isFinished = _characterLevel < meta.MetaLevel;
        var isLocked = _characterLevel > meta.MetaLevel;
        EpisodeText.Text = character.GetEpisodeNumberText();
        NameText.Text = character.GetCharacterName();
        StoryTitleText.Text = character.GetStoryTitle();
        StoryText.Text = character.GetStoryText();
        LockIcon.SetActive(isLocked);
        VisitButton.SetActive(isFinished);
        TaskProgressBar.Node.SetActive(!isFinished && !isLocked);
        var (done, total) = makeoverData.GetCompletedAndTotalTaskCounts(meta, _characterLevel);
        TaskProgressBar.Initialize(total, done);
        TaskProgressBar.UpdateProgressText(done, total);
        // The current character counts as completed once all her tasks are done, even though
        // MetaLevel has not moved on. Her progress bar then stays visible too.
        CompletedPanel.SetActive(isFinished || done == total);

        var visuals = makeoverData.FindCharacterVisuals(_characterLevel)!;
        // A locked character has no makeover to read yet, so her look comes from the profile and
        // not from the outfit and posture in the save.
        var appearance = isLocked
            ? character.AppearanceBeforeMakeover
            : visuals.GetAppearance(makeoverData.GetOutfit(meta, _characterLevel), makeoverData.FindPosture(meta, _characterLevel));
        appearance.ShowOnFigure(CharacterFigure);
        CharacterFigure.Saturation = isLocked ? 0.15f : 1;
        Background.Color = isLocked ? LockedBackgroundColor : character.CardColor;
        // Turns a reused card back to its front, in case the last character's story was left open.
        SetStoryVisible(false);
    }

    public void OnStoryButtonClicked() => SetStoryVisible(!StoryPanel.Active);

    public void OnVisitClicked()
    {
        if (CharacterContent.IsAvailable(_characterLevel))
            VisitCharacter(_characterLevel);
        else
            PopupManager.Open<DownloadContentPopup>(popup => popup.Initialize(_characterLevel, isVisitingCharacter: true));
    }

    public static void VisitCharacter(int characterLevel)
    {
        InputBlocker.BlockInputForScreenChange();
        BoardSceneController.Instance?.HomeScreenService?.VisitCharacter(characterLevel);
    }

    private void SetStoryVisible(bool isVisible)
    {
        StoryPanel.SetActive(isVisible);
        FrontSide.SetActive(!isVisible);
        StoryButtonIcon.Sprite = Sprite.Get(isVisible ? "close-button" : "info");
    }
}
