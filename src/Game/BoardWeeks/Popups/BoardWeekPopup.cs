namespace RibbonRoom;

/// <summary>The door to a board week: it announces it, lets the player in, and says goodbye.</summary>
public class BoardWeekPopup : BasePopup, IEventDressed
{
    private enum State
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
        LeftoversParent = null!;
    public Label LeftoversText = null!;
    public Node RewardParent = null!,
        LeftoversRewardParent = null!;
    public CountdownBackgroundController Countdown = null!;
    public Button InfoButton = null!,
        PlayButton = null!;

    private EventBoardConfigItem _configItem = null!;
    private EventData _eventData = null!;
    private EventEntity _eventEntity = null!;
    private State _state;
    private GrantedRewards _leftovers = new();

    private static BoardWeekHandler Handler => MasterController.Instance.MasterFeatureHandler.BoardWeekHandler;

    public bool WearsEventDress => true;

    // One that closes again at once, because the event has gone, is asked for its name, too.
    public override string GetName() =>
        $"BoardEvent{_eventData?.Index}"
        + _state switch
        {
            State.Finished => "_finish",
            State.NotEligible => "_teaser_eligibility",
            State.ComingSoon => "_teaser_comingsoon",
            _ => "",
        };

    public void Initialize()
    {
        if (Handler.Over is { } over && Handler.GetEventData(over.Index) is { } last)
        {
            SayFarewell(over, last, over.Settle());
            return;
        }
        // The event may have gone while another popup was open.
        if (Handler.Running is not { } week || Handler.GetEventData(week.Index) is not { } look)
        {
            Close();
            return;
        }
        _configItem = week;
        Show(CurrentGame.Player!.GetEventEntity(week.Index)!, look);
        week.Levels.GetLastLevelData().ShowPrizesIn(RewardParent, CurrentGame.MainBoard);
        ArrangePopupType();
        ReportClick();

        if (_state != State.Running)
            return;
        if (Lessons.IsPending(TutorialIndex.BoardEventInfo))
            Lessons.Start(TutorialIndex.BoardEventInfo, InfoButton);
        else if (Lessons.IsPending(TutorialIndex.BoardEventPlay))
            Lessons.Start(TutorialIndex.BoardEventPlay, PlayButton);
    }

    public void SayFarewell(EventEntity turn, EventData look, GrantedRewards leftovers)
    {
        Show(turn, look);
        _leftovers = leftovers;
        SetState(State.Finished);
        ReportClick();
    }

    public override void ClosePopupClick()
    {
        Close();
        if (_leftovers.Prizes.Count > 0)
            _leftovers.Fly();
    }

    public void OnPlayClicked()
    {
        if (_state == State.Finished)
        {
            ClosePopupClick();
            return;
        }
        var opens = _state == State.Running && Handler.IsEventPlayable();
        if (opens)
            EndLessons();
        Close();
        if (opens)
            EventBus<CanvasEvent.OpenEventScreen>.Raise(new(_configItem.Index));
    }

    public void OnInfoClicked()
    {
        Lessons.Finish(TutorialIndex.BoardEventInfo);
        Close();
        PopupManager.Open<BoardWeekInfoPopup>(popup => popup.Initialize());
    }

    protected override void UpdateTick()
    {
        if (_state is State.Finished or State.None)
            return;
        // The event may start or end while the popup is open.
        if (_eventEntity.IsOver())
        {
            _leftovers = _eventEntity.Settle();
            SetState(State.Finished);
            return;
        }
        ArrangePopupType();
        Countdown.ArrangeCountdown(Handler.RemainingTime);
    }

    private void Show(EventEntity turn, EventData look)
    {
        (_eventEntity, _eventData) = (turn, look);
        HeaderImage.Sprite = look.HeaderImage;
        TitleText!.Text = look.Text("key_event_name");
        GrandPrizeText.Text = look.Text("key_grand_prize");
    }

    private void ReportClick() =>
        EventBus<ReportEvent.EventClick>.Raise(
            new(CurrentGame.Player!, _eventEntity.GetEventEnterCount(), _eventData.EventTag, _eventEntity.BoardTask.GetMaxCompletedBoardTask())
        );

    private static void EndLessons()
    {
        if (ActiveIndex is TutorialIndex.BoardEventInfo or TutorialIndex.BoardEventPlay)
            Lessons.Finish(ActiveIndex);
        BoardWeekHandler.SkipLessons();
    }

    private void ArrangePopupType() =>
        SetState(
            !BoardWeekHandler.IsOldEnough(_configItem) ? State.NotEligible
            : DateUtils.CurrentMillisecond() >= _configItem.EventStartUnix ? State.Running
            : State.ComingSoon
        );

    private void SetState(State state)
    {
        if (state == _state)
            return;
        _state = state;

        var finished = state == State.Finished;
        foreach (var part in (Node[])[GrandPrizeParent, EventDescription.Node, Countdown.Node])
            part.SetActive(!finished);
        EventFinishDescriptionParent.SetActive(finished);
        InfoButton.Node.SetActive(state == State.Running);
        PlayText.Text = Localizer.Text(state == State.Running ? "key_play" : "key_ok");
        if (finished)
            ShowFinish();
        else
            ShowInvitation();
    }

    private void ShowInvitation()
    {
        EventDescription.Text = _eventData
            .Text(
                _state switch
                {
                    State.Running => "popup_start_desc",
                    State.NotEligible => "popup_start_underlevel_desc",
                    _ => "popup_start_teaser_desc",
                }
            )
            .Replace("[0]", $"{_configItem.EventLevel}");
        var today = _eventEntity.GetCurrentEventDayInfo();
        (_state == State.Running ? ref today.StartPopupShown : ref today.TeaserPopupShown) = true;
        _eventEntity.SaveBoard();
    }

    private void ShowFinish()
    {
        var outcome = _eventEntity.IsAllLevelsCompleted ? "popup_won" : "popup_finish";
        if (!_eventEntity.IsAllLevelsCompleted)
            FinishImage.Sprite = _eventData.EventPoint;
        EventFinishTitle.Text = _eventData.Text(outcome + "_title");
        EventFinishDescription.Text = _eventData.Text(outcome + "_desc");
        if (ActiveIndex is TutorialIndex.BoardEventInfo or TutorialIndex.BoardEventPlay)
            EndLessons();
        ShowLeftovers();
        _eventEntity.SetFinishPopupShown();
    }

    private void ShowLeftovers()
    {
        var hasLeftovers = _leftovers.Prizes.Count > 0;
        FinishEmblem.SetActive(!hasLeftovers);
        LeftoversParent.SetActive(hasLeftovers);
        LeftoversText.Text = _eventData.Text("popup_leftovers");
        _leftovers.Prizes.ShowIn(LeftoversRewardParent);
    }
}
