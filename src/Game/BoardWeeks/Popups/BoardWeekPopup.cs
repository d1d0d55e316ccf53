namespace RibbonRoom;

/// <summary>The main popup of a board week. It announces the event, opens its board and shows the result at the end.</summary>
public class BoardWeekPopup : BasePopup, IEventThemed
{
    private enum PopupState
    {
        None,
        ComingSoon,
        NotEligible,
        Running,
        Finished,
    }

    public Picture HeaderImage = null!,
        FinishImage = null!;
    public Label EventDescription = null!,
        EventFinishTitle = null!,
        EventFinishDescription = null!;
    public Label GrandPrizeText = null!,
        PlayText = null!;
    public Node GrandPrizeParent = null!,
        EventFinishDescriptionParent = null!,
        FinishEmblem = null!,
        RemainingRewardsParent = null!;
    public Label RemainingRewardsText = null!;
    public Node RewardParent = null!,
        RemainingRewardsList = null!;
    public FeatureCountdownView Countdown = null!;
    public Button InfoButton = null!,
        PlayButton = null!;

    private EventBoardConfigItem _configItem = null!;
    private EventData _eventData = null!;
    private EventEntity _eventEntity = null!;
    private PopupState _state;
    private GrantedRewards _remainingRewards = new();

    private static BoardWeekHandler Handler => MasterController.Instance.MasterFeatureHandler.BoardWeekHandler;

    public bool UsesEventTheme => true;

    // The event data is null if the popup closes immediately because the event has ended.
    public override string GetReportedName() =>
        $"BoardEvent{_eventData?.Index}"
        + _state switch
        {
            PopupState.Finished => "_finish",
            PopupState.NotEligible => "_teaser_eligibility",
            PopupState.ComingSoon => "_teaser_comingsoon",
            _ => "",
        };

    public void Initialize()
    {
        var finishedRun = Handler.FinishedEventRun;
        var finishedEventData = finishedRun == null ? null : Handler.GetEventData(finishedRun.Index);
        if (finishedRun != null && finishedEventData != null)
        {
            ShowEventEnd(finishedRun, finishedEventData, finishedRun.ClaimRemainingRewards());
            return;
        }

        // The event may have ended while another popup was open.
        var week = Handler.RunningWeek;
        var eventData = week == null ? null : Handler.GetEventData(week.Index);
        if (week == null || eventData == null)
        {
            Close();
            return;
        }
        _configItem = week;
        ShowEventTexts(CurrentGame.Player!.GetEventEntity(week.Index)!, eventData);
        week.Levels.GetLastLevelData().ShowLevelRewards(RewardParent, CurrentGame.MainBoardData);
        UpdateState();
        ReportEventClick();

        if (_state != PopupState.Running)
            return;
        if (Tutorials.IsStepPending(TutorialStepId.BoardEventInfo))
            Tutorials.RequestStep(TutorialStepId.BoardEventInfo, InfoButton);
        else if (Tutorials.IsStepPending(TutorialStepId.BoardEventPlay))
            Tutorials.RequestStep(TutorialStepId.BoardEventPlay, PlayButton);
    }

    public void ShowEventEnd(EventEntity eventEntity, EventData eventData, GrantedRewards remainingRewards)
    {
        ShowEventTexts(eventEntity, eventData);
        _remainingRewards = remainingRewards;
        SetState(PopupState.Finished);
        ReportEventClick();
    }

    public override void OnCloseClicked()
    {
        Close();
        if (_remainingRewards.Rewards.Count > 0)
            _remainingRewards.FlyToCounters();
    }

    public void OnPlayClicked()
    {
        if (_state == PopupState.Finished)
        {
            OnCloseClicked();
            return;
        }
        var canPlay = _state == PopupState.Running && Handler.IsEventPlayable();
        if (!canPlay)
        {
            Close();
            return;
        }
        FinishTutorials();
        Close();
        EventBus<CanvasEvents.OpenEventScreen>.Raise(new(_configItem.Index));
    }

    public void OnInfoClicked()
    {
        Tutorials.NotifyStepDone(TutorialStepId.BoardEventInfo);
        Close();
        PopupManager.Open<BoardWeekInfoPopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame()
    {
        if (_state is PopupState.Finished or PopupState.None)
            return;
        // The event may start or end while the popup is open.
        if (_eventEntity.ShouldShowEndPopup())
        {
            _remainingRewards = _eventEntity.ClaimRemainingRewards();
            SetState(PopupState.Finished);
            return;
        }
        UpdateState();
        Countdown.ShowRemainingTime(Handler.MsUntilStartOrEnd);
    }

    private void ShowEventTexts(EventEntity eventEntity, EventData eventData)
    {
        _eventEntity = eventEntity;
        _eventData = eventData;
        HeaderImage.Sprite = eventData.HeaderImage;
        TitleText!.Text = eventData.GetText("key_event_name");
        GrandPrizeText.Text = eventData.GetText("key_grand_prize");
    }

    private void ReportEventClick() =>
        EventBus<ReportEvents.BoardWeekPopupOpened>.Raise(
            new(CurrentGame.Player!, _eventEntity.GetEventEntryCount(), _eventData.EventTag, _eventEntity.BoardTask.GetMaxCompletedTaskNo())
        );

    private static void FinishTutorials()
    {
        if (ActiveTutorialStepId is TutorialStepId.BoardEventInfo or TutorialStepId.BoardEventPlay)
            Tutorials.NotifyStepDone(ActiveTutorialStepId);
        BoardWeekHandler.SkipTutorials();
    }

    private void UpdateState() =>
        SetState(
            !BoardWeekHandler.IsUnlockLevelReached(_configItem) ? PopupState.NotEligible
            : DateUtils.GetCurrentUnixMilliseconds() >= _configItem.EventStartUnix ? PopupState.Running
            : PopupState.ComingSoon
        );

    private void SetState(PopupState state)
    {
        if (state == _state)
            return;
        _state = state;

        var finished = state == PopupState.Finished;
        GrandPrizeParent.SetActive(!finished);
        EventDescription.Node.SetActive(!finished);
        Countdown.Node.SetActive(!finished);
        EventFinishDescriptionParent.SetActive(finished);
        InfoButton.Node.SetActive(state == PopupState.Running);
        PlayText.Text = Localizer.GetText(state == PopupState.Running ? "key_play" : "key_ok");
        if (finished)
        {
            ShowEventResult();
            return;
        }
        ShowEventDescription();
        MarkAnnouncementShown();
    }

    private void ShowEventDescription()
    {
        var descriptionKey = _state switch
        {
            PopupState.Running => "popup_start_desc",
            PopupState.NotEligible => "popup_start_underlevel_desc",
            _ => "popup_start_teaser_desc",
        };
        EventDescription.Text = _eventData.GetText(descriptionKey).Replace("[0]", $"{_configItem.EventLevel}");
    }

    private void MarkAnnouncementShown()
    {
        var today = _eventEntity.GetTodaysEventDayInfo();
        if (_state == PopupState.Running)
            today.StartPopupShown = true;
        else
            today.TeaserPopupShown = true;
        _eventEntity.SaveBoard();
    }

    private void ShowEventResult()
    {
        var isWon = _eventEntity.IsAllLevelsCompleted;
        var textKeyPrefix = isWon ? "popup_won" : "popup_finish";
        if (!isWon)
            FinishImage.Sprite = _eventData.EventPoint;
        EventFinishTitle.Text = _eventData.GetText(textKeyPrefix + "_title");
        EventFinishDescription.Text = _eventData.GetText(textKeyPrefix + "_desc");
        if (ActiveTutorialStepId is TutorialStepId.BoardEventInfo or TutorialStepId.BoardEventPlay)
            FinishTutorials();
        ShowRemainingRewards();
        _eventEntity.MarkEndPopupAsShown();
    }

    private void ShowRemainingRewards()
    {
        var hasLeftovers = _remainingRewards.Rewards.Count > 0;
        FinishEmblem.SetActive(!hasLeftovers);
        RemainingRewardsParent.SetActive(hasLeftovers);
        RemainingRewardsText.Text = _eventData.GetText("popup_leftovers");
        _remainingRewards.Rewards.CreateRewardViews(RemainingRewardsList);
    }
}
