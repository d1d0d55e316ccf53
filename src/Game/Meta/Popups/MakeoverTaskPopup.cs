/*
 * Presents one makeover task, or a chest when rewards are passed in. The static Open methods check
 * whether the popup may appear, and Initialize takes over the state it works with, fills the views
 * through UpdateUI and, in chest mode, starts FillProgressBarAndOpenChest. That method goes on to
 * CloseWithoutShowingChest or ShowChestInsteadOfTasks, and both lift the closing block through
 * CloseAndOpenNextCharacterPopup. On destruction the active tasks are saved, and the next opening
 * compares them with the current ones to see whether a task was completed in between.
 */
namespace RibbonRoom;

/// <summary>Shows the next task of the makeover and its price or, after a reveal, the character's chest.</summary>
public sealed partial class MakeoverTaskPopup : BasePopup, IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>
{
    private const float MinPopupHeight = 1100,
        SecondsBeforeChestAppears = 0.5f;

    public Node PopupPanel = null!,
        RewardsPanel = null!,
        RewardsRow = null!,
        EditCharacterButtonPanel = null!,
        CheckMark = null!;
    public Picture CharacterImage = null!,
        TaskImage = null!,
        ChestBackground = null!;
    public Label TaskNameText = null!,
        EpisodeText = null!,
        PriceText = null!;
    public ProgressBar ProgressBar = null!;
    public RewardView FinalTaskChest = null!;
    public Button PayButton = null!,
        CloseButton = null!;
    public MakeoverChest MakeoverChest = null!;

    private PlayerSave _playerSave = null!;
    private MetaEntity _savedMakeoverProgress = null!;
    private MakeoverData _makeoverData = null!;
    private MakeoverTask _shownTask = null!;
    private int _playerCoins;
    /// <summary>
    /// Null means an ordinary task. A non-null value, even one without rewards, switches to chest
    /// mode.
    /// </summary>
    private GrantedRewards? _chestRewards;
    private bool _isClosingBlocked;

    public override Action EscapeOrOutsideClickAction => CloseIfAllowed;

    public override string GetNameForAnalytics() => "metatask";

    /// <summary>Opens this popup, or the popup for the next character if she is waiting.</summary>
    /// <param name="isAutomatic">True if the player has not requested the popup.</param>
    public static void Open(bool isAutomatic = false)
    {
        // On the event board screen the private Open returns at once, so no popup opens there even
        // if a character is waiting.
        if (CurrentGame.Player!.Meta.WaitingNewCharacter && !CurrentGame.IsEventBoardScreenSelected)
            NewCharacterPopup.Open();
        else
            Open(chestRewards: null, isAutomatic);
    }

    /// <summary>Opens the chest of the final task after the character's reveal.</summary>
    /// <param name="rewards">The rewards in the chest. If there are none, the popup closes without showing the chest.</param>
    public static void OpenWithChest(GrantedRewards rewards) => Open(rewards, isAutomatic: false);

    /// <summary>
    /// The chest route comes straight here, so a waiting character does not displace the chest.
    /// </summary>
    private static void Open(GrantedRewards? chestRewards, bool isAutomatic)
    {
        if (CurrentGame.IsEventBoardScreenSelected)
            return;
        var meta = CurrentGame.Player!.Meta;
        // Initialize relies on this check when it treats the found task as not null.
        var hasTask = CurrentGame.MainBoardData.MakeoverData.FindNextTaskOrElseFinalTask(meta) != null;
        if (hasTask && !PopupManager.IsPopupActive<MakeoverTaskPopup>())
            PopupManager.Open<MakeoverTaskPopup>(popup => popup.Initialize(chestRewards), isAutomatic: isAutomatic);
    }

    public void Initialize(GrantedRewards? chestRewards)
    {
        _playerSave = CurrentGame.Player!;
        _makeoverData = CurrentGame.MainBoardData.MakeoverData;
        _playerCoins = _playerSave.User.Coin;
        _savedMakeoverProgress = _playerSave.Meta;
        _chestRewards = chestRewards;
        // In chest mode the player can't dismiss the popup with escape or an outside tap until
        // CloseAndOpenNextCharacterPopup lifts the block.
        _isClosingBlocked = chestRewards != null;
        _shownTask = _makeoverData.FindNextTaskOrElseFinalTask(_savedMakeoverProgress)!;
        Tutorials.NotifyOfStepActionDone(TutorialStepId.SecondMakeover);

        UpdateUI();
        MakeoverChest.InitializeHidden();
        CurrentGame.HomeUI?.SetCoinCounterAbovePopups(true);
        Tutorials.NotifyOfStepActionDone(TutorialStepId.MakeoverButton);
        // The first steps run at once, up to the wait for the opening animation, so this comes
        // after UpdateUI has set the bar's start value.
        if (chestRewards != null)
            FillProgressBarAndOpenChest(chestRewards).FireAndForget();
    }

    /// <summary>
    /// A change of screen closes the popup even while _isClosingBlocked is set.
    /// </summary>
    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => Close(withoutSound: true);

    public void CloseIfAllowed()
    {
        if (!_isClosingBlocked)
            CloseAndContinueTutorial(withoutSound: true);
    }

    public override void OnCloseClicked() => CloseAndContinueTutorial();

    public void OnEditClicked()
    {
        Close(withoutSound: true);
        BoardSceneController.Instance!.HomeScreenService!.CharacterScene.OnEditCharacterClicked();
    }

    protected override void OnDestroy()
    {
        // Null if Initialize has not run; there is nothing to save then.
        if (_savedMakeoverProgress != null)
        {
            // With the next character waiting, an empty list is stored, so the next opening finds
            // no vanished task.
            var activeTasks = _savedMakeoverProgress.WaitingNewCharacter ? [] : _makeoverData.GetActiveTasks(_savedMakeoverProgress);
            _savedMakeoverProgress.LastActiveTaskItems = activeTasks.ConvertAll(task => new CompletedMakeoverTaskEntity(task, 0));
            EventRaiser.RequestPlayerDataSave();
            CurrentGame.HomeUI?.SetCoinCounterAbovePopups(false);
        }
        base.OnDestroy();
    }

    private void CloseAndContinueTutorial(bool withoutSound = false)
    {
        if (_playerSave.User.Level == 2 && !PopupManager.WillPopupOpenWhenIdle())
            Tutorials.RequestStep(TutorialStepId.PlayLevelTwo);
        Close(withoutSound);
        Tutorials.RequestFinalIntroStepIfNext();
    }

    private void UpdateUI()
    {
        var level = _savedMakeoverProgress.MetaLevel;
        var (done, total) = _makeoverData.GetCompletedAndTotalTaskCounts(_savedMakeoverProgress, level);
        // The last task is already counted as done. With 5 of 5 done the bar starts at 4, the text
        // says 5 of 5, and AnimateToMax fills the rest.
        var doneBeforeBarFillsUp = _chestRewards != null ? done - 1 : done;
        ProgressBar.Initialize(total, doneBeforeBarFillsUp);
        ProgressBar.UpdateProgressText(done, total);

        if (WasTaskCompletedSincePopupLastClosed())
            CurrentGame.HomeUI?.MakeoverButton.UpdateUI();

        EditCharacterButtonPanel.SetActive(
            _chestRewards == null && !CurrentGame.IsBoardShown && _makeoverData.HasCompletedTaskWithOptions(_savedMakeoverProgress, level)
        );
        ShowCharacter(level);
        ShowTask();
        ShowRewards();
        ShowFinalTaskChest();
    }

    private void ShowCharacter(int characterLevel)
    {
        CharacterImage.Sprite = GameRoot.Instance.AvatarPortraitController.GetPortrait(characterLevel).Sprite;
        var character = _makeoverData.FindCharacter(characterLevel);
        TitleText!.Text = character?.GetCharacterName() ?? "";
        EpisodeText.Text = character?.GetEpisodeNumberText() ?? "";
    }

    private void ShowTask()
    {
        TaskImage.Sprite = _shownTask.Visuals?.TaskImage;
        TaskNameText.Text = Localizer.GetText(_shownTask.GetTitleTextKey());
        PriceText.Text = NumberFormatter.Format(_shownTask.CoinAmount);
        PayButton.Node.SetActive(_chestRewards == null);
    }

    private bool WasTaskCompletedSincePopupLastClosed()
    {
        var activeTasks = _makeoverData.GetActiveTasks(_savedMakeoverProgress);
        // Task numbers are compared without the level, so entries of other characters have to go
        // first.
        var lastActiveTasks = _savedMakeoverProgress.LastActiveTaskItems.FindAll(last => last.Level == _savedMakeoverProgress.MetaLevel);
        // Example: tasks 3 and 4 were saved and 4 and 5 are active now, so 3 has vanished and the
        // result is true. An empty saved list gives false.
        return lastActiveTasks.Exists(last => !activeTasks.Exists(task => task.TaskNo == last.TaskNo));
    }

    private void ShowRewards()
    {
        var rewards = MakeoverRewardHandler.GetTaskRewardsForDisplay(_shownTask.Level, _shownTask.TaskNo);
        rewards.CreateRewardViews(RewardsRow, opensTooltip: true);
        // Limits the width to one square per reward: in a row of 600 by 150, two rewards give 300,
        // while five would need 750 and stay at 600.
        RewardsRow.Size = RewardsRow.Size with { X = MathF.Min(RewardsRow.Size.X, rewards.Count * RewardsRow.Size.Y) };
        RewardsPanel.SetActive(rewards.Count > 0);
        if (rewards.Count == 0)
            PopupPanel.Size = PopupPanel.Size.WithY(MinPopupHeight);
    }

    private void ShowFinalTaskChest()
    {
        var chest = MakeoverRewardHandler.FindChestOfFinalTask(_shownTask.Level);
        FinalTaskChest.Node.SetActive(chest != null);
        FinalTaskChest.ShowReward(chest, opensTooltip: true);
        // Above the chest, the tooltip would cover the popup's close button.
        FinalTaskChest.TooltipOpener.PrefersSpaceBelow = true;
    }

    private async Task FillProgressBarAndOpenChest(GrantedRewards rewards)
    {
        // The block lasts until the method ends. By then the chest, if shown, has taken its own in
        // ShowAndGetEntranceSeconds, so no tap slips in between.
        using var inputBlock = InputBlocker.Block();
        ProgressBar.AnimateToMax();
        ShowCheckMark();
        await WaitUntilOpeningAnimationFinished();
        await Async.Delay(SecondsBeforeChestAppears, DestroyToken);
        FinalTaskChest.Node.SetActive(false);
        if (rewards.Rewards.Count == 0)
            CloseWithoutShowingChest(rewards);
        else
            ShowChestInsteadOfTasks(rewards);
    }

    private void CloseWithoutShowingChest(GrantedRewards noRewards)
    {
        CloseAndOpenNextCharacterPopup();
        CurrentGame.RewardFlights.FlyMakeoverRewards(noRewards);
        if (_savedMakeoverProgress.WaitingNewCharacter)
            GemSafeHandler.Current?.RemindPlayerOfSafe();
    }

    private void ShowChestInsteadOfTasks(GrantedRewards rewards)
    {
        var flights = CurrentGame.RewardFlights;
        // The chest moves to the popup's node, outside the shrinking panel, and the popup stays
        // open beneath it until the second tap.
        var seconds = MakeoverChest.ShowAndGetEntranceSeconds(
            onRewardsCollected: () =>
            {
                CloseAndOpenNextCharacterPopup();
                flights.HideMakeoverRewards();
                flights.FlyMakeoverRewards(rewards);
            },
            onChestOpened: () => flights.DisplayMakeoverRewards(rewards),
            Node
        );
        // An entrance of 2 s gives 0.5 s, so the panel is gone well before the chest lands.
        _ = PopupPanel.ScaleTo(0, seconds / 4);
        _ = ChestBackground.Fade(1, seconds / 4);
        CurrentGame.HomeUI?.SetCoinCounterAbovePopups(false);
    }

    private void CloseAndOpenNextCharacterPopup()
    {
        // Without this, CloseIfAllowed would do nothing.
        _isClosingBlocked = false;
        CloseIfAllowed();
        BoardSceneController.Instance?.HomeScreenService?.OpenNewCharacterPopupWhenIdle();
    }
}
