/*
 * Shows a makeover task with its price and rewards, or plays the chest scene after a reveal. Open
 * decides between this popup and the new character's, Initialize loads the player's state before
 * UpdateView reads it, and with opensChest it starts FillMaxAction, which leads to EndReveal.
 * Until then _blockClosing stops TryClose. Leave closes the popup and may start a tutorial step,
 * while screen changes and the edit button call Close directly. OnDestroy saves the open tasks for
 * the next UpdateView to compare.
 */
namespace RibbonRoom;

/// <summary>The next step of the makeover with its price. After a reveal it opens the character's chest instead.</summary>
public sealed partial class MetaTasksPopup : BasePopup, IEventReceiver<CameraEvent.CameraChangedRequest>
{
    private const float MIN_POPUP_SIZE_Y = 1100,
        ChestDelay = 0.5f;

    public Node PopupHolder = null!,
        RewardParent = null!,
        RewardsRow = null!,
        EditArea = null!,
        DoneTick = null!;
    public Picture CharacterImage = null!,
        TaskImage = null!,
        ChestBackdrop = null!;
    public Label TaskNameText = null!,
        EpisodeText = null!,
        CoinText = null!;
    public ProgressBar ProgressBar = null!;
    public BaseRewardImage MetaTaskMainRewardItem = null!;
    public Button TaskDoneButton = null!,
        CloseButton = null!;
    public AutoOpeningChest AutoOpeningChest = null!;

    private BoardEntity _boardEntity = null!;
    private MetaEntity _metaEntity = null!;
    private MetaData _metaData = null!;
    private MetaTaskItem _task = null!;
    /// <summary>
    /// The balance at the time of Initialize; the affordability check on the pay button uses this
    /// copy.
    /// </summary>
    private int _coins;
    /// <summary>
    /// Both start with the same value. _opensChest stays as it is, while EndReveal clears
    /// _blockClosing.
    /// </summary>
    private bool _opensChest,
        _blockClosing;

    public override Action BackAction => TryClose;

    public override string GetName() => "metatask";

    /// <summary>Or the next character, when she waits.</summary>
    /// <param name="opensChest">She has been revealed.</param>
    /// <param name="byItself">The player has not asked for it.</param>
    public static void Open(bool opensChest = false, bool byItself = false)
    {
        // The pattern also fails for a null player, so nothing opens then.
        if (CurrentGame.IsEventScreen || CurrentGame.Player is not { Meta: var meta })
            return;
        // With opensChest set the chest comes first, even if the next character is already
        // waiting.
        if (meta.WaitingNewCharacter && !opensChest)
            NewCharacterPopup.Open();
        else if (!PopupManager.IsPopupActive<MetaTasksPopup>() && CurrentGame.MainBoard.MetaData.GetActiveMetaTaskItem(meta) != null)
            PopupManager.Open<MetaTasksPopup>(popup => popup.Initialize(opensChest), byItself: byItself);
    }

    public void Initialize(bool opensChest)
    {
        (_boardEntity, _metaData) = (CurrentGame.Player!, CurrentGame.MainBoard.MetaData);
        (_coins, _metaEntity) = (_boardEntity.User.Coin, _boardEntity.Meta);
        _blockClosing = _opensChest = opensChest;
        _task = _metaData.GetActiveMetaTaskItem(_metaEntity)!;
        if (TutorialController.Instance.ActiveIndex == TutorialIndex.SecondMakeover && IsLevelTwoLesson(TutorialIndex.SecondMakeover))
            Lessons.Finish(TutorialIndex.SecondMakeover);

        UpdateView();
        AutoOpeningChest.SetupAndDisable();
        // Undone in OnDestroy, and earlier in FillMaxAction when the chest takes over.
        EventBus<MetaEvent.ArrangeCoinSortingLayer>.Raise(new(IsEnabled: true));
        TutorialController.Instance.OnMakeoverListOpened();
        // FillMaxAction starts the bar's animation at once, so UpdateView has to have set the
        // start value.
        if (opensChest)
            FillMaxAction().Forget();
    }

    /// <summary>The first makeover is paid for before anything else.</summary>
    public void PointAtPrice()
    {
        CloseButton.Enabled = false;
        TutorialController.Instance.HandButton(TutorialIndex.FirstMakeover, TaskDoneButton.Node);
    }

    /// <summary>
    /// Closes even while _blockClosing is set, since it doesn't go through TryClose.
    /// </summary>
    public void OnEvent(CameraEvent.CameraChangedRequest e) => Close(isSilent: true);

    public void TryClose()
    {
        if (!_blockClosing)
            Leave(isSilent: true);
    }

    public override void ClosePopupClick() => Leave();

    public void EditClicked()
    {
        Close(isSilent: true);
        SceneController.Instance!.MetaContextService!.HomeUIController.EditIconClick();
    }

    protected override void OnDestroy()
    {
        if (_metaEntity != null)
        {
            var open = _metaEntity.WaitingNewCharacter ? [] : _metaData.GetActiveMetaTaskItems(_metaEntity);
            _metaEntity.LastActiveTaskItems = open.ConvertAll(task => new MetaTaskItemEntity(task, 0));
            EventBusRaiser.SaveBoard();
            EventBus<MetaEvent.ArrangeCoinSortingLayer>.Raise(new(IsEnabled: false));
        }
        base.OnDestroy();
    }

    private bool IsLevelTwoLesson(TutorialIndex step) => _boardEntity.User.Level == 2 && Lessons.IsPending(step);

    private void Leave(bool isSilent = false)
    {
        if (!PopupManager.WillPopupOpen() && IsLevelTwoLesson(TutorialIndex.PlayLevelTwo))
            Lessons.Start(TutorialIndex.PlayLevelTwo);
        Close(isSilent);
        TutorialController.Instance.OfferTheWayBack();
    }

    private void UpdateView()
    {
        var level = _metaEntity.MetaLevel;
        var (done, total) = _metaData.GetProgress(_metaEntity, level);
        // Example: 4 of 4 done with a chest starts the bar at 3, and IncreaseToMax fills the rest
        // later; the text shows 4 of 4 from the start.
        ProgressBar.Initialize(total, _opensChest ? done - 1 : done);
        ProgressBar.SetText(done, total);

        var active = _metaData.GetActiveMetaTaskItems(_metaEntity);
        // True if a task saved at the last closing is no longer open, for example 2 and 3 saved, 3
        // and 4 open now. Entries of other levels are skipped because the second comparison looks
        // at task numbers alone.
        if (_metaEntity.LastActiveTaskItems.Exists(last => last.Level == level && !active.Exists(task => task.TaskNo == last.TaskNo)))
            CurrentGame.Home?.TaskButton.UpdateUI();

        EditArea.SetActive(!_opensChest && !CurrentGame.IsBoardShown && _metaData.IsEditable(_metaEntity, level));
        CharacterImage.Sprite = MasterController.Instance.AvatarPortraitController.GetCachedPortrait(level).PortraitSprite;
        var character = _metaData.GetMetaCharacter(level);
        (TitleText!.Text, EpisodeText.Text) = (character?.GetName() ?? "", character?.GetEpisode() ?? "");
        TaskImage.Sprite = _task.MetaTaskItemData?.TaskImage;
        TaskNameText.Text = Localizer.Text(_task.GetTitleKey());
        CoinText.Text = _task.CoinAmount.ToString();
        TaskDoneButton.Node.SetActive(!_opensChest);
        ShowRewards();
    }

    private void ShowRewards()
    {
        var prizes = MetaCharacterHandler.GetPrizes(_task.Level, _task.TaskNo);
        prizes.ShowIn(RewardsRow, tellsMore: true);
        // One square per prize at most: with a row of 500 by 100, three prizes give 300 and seven
        // stay at 500.
        RewardsRow.Size = RewardsRow.Size with { X = MathF.Min(RewardsRow.Size.X, prizes.Count * RewardsRow.Size.Y) };
        RewardParent.SetActive(prizes.Count > 0);
        if (prizes.Count == 0)
            PopupHolder.Size = PopupHolder.Size.WithY(MIN_POPUP_SIZE_Y);
        var chest = MetaCharacterHandler.GetLastChest(_task.Level);
        MetaTaskMainRewardItem.Node.SetActive(chest != null);
        MetaTaskMainRewardItem.Show(chest, tellsMore: true);
        // Above the chest is the popup's close button.
        MetaTaskMainRewardItem.InfoController.OpensBelow = true;
    }

    private async Task FillMaxAction()
    {
        // Held until the method returns, so taps can't interfere while the bar fills and the chest
        // is started.
        using var hold = ScreenInput.Hold();
        ProgressBar.IncreaseToMax();
        ShowTick();
        await WaitUntilOpeningAnimationFinished();
        await Async.Delay(ChestDelay, Life);
        MetaTaskMainRewardItem.Node.SetActive(false);
        var flights = MasterController.Instance.Flights;
        // Without prizes the popup closes at once instead of showing an empty chest.
        if (flights.MakeoverPrizes.Count == 0)
        {
            EndReveal();
            flights.FlyMakeoverPrizes();
            if (_metaEntity.WaitingNewCharacter)
                SafeHandler.Current?.SendReminder();
            return;
        }
        var seconds = AutoOpeningChest.Initialize(EndReveal, flights.StartMetaRewardsAnimations, Node);
        // With 2 s from the chest, the panel shrinks and the backdrop fades in within 0.5 s.
        _ = PopupHolder.ScaleTo(0, seconds / 4);
        _ = ChestBackdrop.Fade(1, seconds / 4);
        EventBus<MetaEvent.ArrangeCoinSortingLayer>.Raise(new(IsEnabled: false));

        // Used on both routes: called directly without prizes, or handed to the chest as a
        // callback.
        void EndReveal()
        {
            // TryClose would return without closing if the block were still set.
            _blockClosing = false;
            TryClose();
            SceneController.Instance?.MetaContextService?.EndReveal();
        }
    }
}
