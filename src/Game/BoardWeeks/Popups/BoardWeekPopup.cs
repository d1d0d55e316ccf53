/*
 * Serves as teaser, invitation and end popup of one event run, with PopupState deciding which
 * parts are visible. Initialize shows the running or announced week, and UpdateEveryFrame then
 * re-evaluates the state, so a teaser can turn into an invitation while open. ShowEventEnd opens
 * directly as the end popup, and BecomeEndPopup converts an open invitation. All paths meet in
 * SetPopupState, which needs the theme and the event run to be set first, and the week as well
 * unless the state is Finished.
 */
namespace RibbonRoom;

/// <summary>Announces a board week, opens its board and shows the result at the end.</summary>
public class BoardWeekPopup : BasePopup, IEventThemed
{
    private enum PopupState
    {
        /// <summary>
        /// The state before anything is shown. The first real state differs from it, so
        /// SetPopupState draws it instead of returning early.
        /// </summary>
        None,
        ComingSoon,
        NotEligible,
        Running,
        Finished,
    }

    public Picture HeaderImage = null!,
        EventEndImage = null!;
    public Label EventDescriptionText = null!,
        EventEndTitleText = null!,
        EventEndDescriptionText = null!;
    public Label GrandPrizeText = null!,
        PlayButtonText = null!;
    public Node GrandPrizeParent = null!,
        EventEndDescriptionParent = null!,
        EventEndEmblem = null!,
        RemainingRewardsParent = null!;
    public Label RemainingRewardsText = null!;
    public Node GrandPrizeRewardsParent = null!,
        RemainingRewardsList = null!;
    public FeatureCountdownView Countdown = null!;
    public Button InfoButton = null!,
        PlayButton = null!;

    private BoardWeekConfig _weekConfig = null!;
    private BoardWeekThemeData _eventTheme = null!;
    private BoardWeekEntity _boardWeekEntity = null!;
    private PopupState _popupState;
    /// <summary>
    /// Stays empty until BecomeEndPopup, so closing an invitation sends no rewards to the counters.
    /// </summary>
    private GrantedRewards _remainingRewards = new();

    private static BoardWeekHandler Handler => CurrentGame.Features!.BoardWeekHandler;

    public BoardWeekEntity? ShownEventRun => _boardWeekEntity;

    public bool UsesEventTheme => true;

    // The theme is null if the event has ended and the popup closes immediately.
    public override string GetNameForAnalytics() =>
        $"BoardEvent{_eventTheme?.BoardWeekId}"
        + _popupState switch
        {
            PopupState.Finished => "_finish",
            PopupState.NotEligible => "_teaser_eligibility",
            PopupState.ComingSoon => "_teaser_comingsoon",
            _ => "",
        };

    /// <summary>Shows the week that is running or announced.</summary>
    public void Initialize()
    {
        // The event may have ended while another popup was open.
        var week = Handler.RunningWeekConfig;
        var eventData = week == null ? null : Handler.GetEventTheme(week.Index);
        if (week == null || eventData == null)
        {
            Close();
            return;
        }
        // Sets the week, theme and event run that UpdatePopupState and the analytics report read,
        // so it has to come first.
        ShowWeek(week, eventData);
        UpdatePopupState();
        ReportPopupOpened();
        if (_popupState == PopupState.Running)
            RequestPendingTutorialStep();
    }

    private void ShowWeek(BoardWeekConfig week, BoardWeekThemeData eventTheme)
    {
        _weekConfig = week;
        // Also stores the event run in _boardWeekEntity, which the next line uses.
        ShowEventTexts(CurrentGame.Player!.FindBoardWeekEntity(week.Index)!, eventTheme);
        week.Levels.CreateLevelsOfEventRun(_boardWeekEntity)[^1].ShowLevelRewards(GrandPrizeRewardsParent, CurrentGame.MainBoardData);
    }

    private void RequestPendingTutorialStep()
    {
        // The info step takes precedence; the play step is requested only when the info step isn't
        // pending.
        if (Tutorials.IsStepPending(TutorialStepId.BoardEventInfo))
            Tutorials.RequestStep(TutorialStepId.BoardEventInfo, InfoButton);
        else if (Tutorials.IsStepPending(TutorialStepId.BoardEventPlay))
            Tutorials.RequestStep(TutorialStepId.BoardEventPlay, PlayButton);
    }

    /// <summary>
    /// Leaves _weekConfig unset, which works because the code for the Finished state doesn't read
    /// it.
    /// </summary>
    public void ShowEventEnd(BoardWeekEntity eventEntity, BoardWeekThemeData eventTheme, GrantedRewards remainingRewards)
    {
        ShowEventTexts(eventEntity, eventTheme);
        BecomeEndPopup(remainingRewards);
        ReportPopupOpened();
    }

    /// <summary>Turns the open invitation into the end popup of the same event run.</summary>
    public void BecomeEndPopup(GrantedRewards remainingRewards)
    {
        // Stored before the state changes, because SetPopupState creates the reward views from it
        // immediately.
        _remainingRewards = remainingRewards;
        SetPopupState(PopupState.Finished);
    }

    public override void OnCloseClicked()
    {
        Close();
        if (_remainingRewards.Rewards.Count > 0)
            _remainingRewards.FlyToCounters();
    }

    public void OnPlayClicked()
    {
        // In the end popup the button reads "ok" and acts like the close button, so leftover
        // rewards still fly to the counters.
        if (_popupState == PopupState.Finished)
        {
            OnCloseClicked();
            return;
        }
        // The drawn state alone isn't enough: the handler is asked again at the click, and the
        // popup just closes if the event can't be played.
        var canPlay = _popupState == PopupState.Running && Handler.IsEventPlayable();
        if (!canPlay)
        {
            Close();
            return;
        }
        // Ends the tutorial steps that point at this popup before it closes and the event screen
        // opens.
        FinishEventTutorials();
        Close();
        BoardSceneController.Instance?.ScreenNavigator.OpenEventScreen(_weekConfig.Index);
    }

    public void OnInfoClicked()
    {
        // Opening the explanation is the action that the info step waits for.
        Tutorials.NotifyOfStepActionDone(TutorialStepId.BoardEventInfo);
        Close();
        PopupManager.Open<BoardWeekInfoPopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame()
    {
        // Finished is final. Without this check UpdatePopupState, which looks only at the unlock
        // level and the start time, would turn the end popup back into an invitation.
        if (_popupState is PopupState.Finished or PopupState.None)
            return;
        // The event may start or end while the popup is open.
        if (Handler.FinishedRunAwaitingEndPopup == _boardWeekEntity)
        {
            // The handler names this run as ended, so the event is ended here. The return keeps
            // UpdatePopupState from overwriting a Finished state that may be set meanwhile.
            CurrentGame.Features!.EndEvent(Handler);
            return;
        }
        UpdatePopupState();
        Countdown.ShowCountdown(Handler.MsUntilEventStartsOrEnds);
    }

    private void ShowEventTexts(BoardWeekEntity eventEntity, BoardWeekThemeData eventTheme)
    {
        _boardWeekEntity = eventEntity;
        _eventTheme = eventTheme;
        HeaderImage.Sprite = eventTheme.HeaderImage;
        TitleText!.Text = eventTheme.GetText("key_event_name");
        GrandPrizeText.Text = eventTheme.GetText("key_grand_prize");
    }

    private void ReportPopupOpened() =>
        EventBus<AnalyticsEvents.BoardWeekPopupOpened>.Raise(
            new(
                CurrentGame.Player!,
                _boardWeekEntity.GetBoardVisitCount(),
                _eventTheme.EventTag,
                _boardWeekEntity.BoardTask.GetHighestCompletedTaskNumber()
            )
        );

    private static void FinishEventTutorials()
    {
        // Completes the active step only if it belongs to this popup; the event's tutorials are
        // then skipped in either case.
        if (Tutorials.ActiveStepId is TutorialStepId.BoardEventInfo or TutorialStepId.BoardEventPlay)
            Tutorials.NotifyOfStepActionDone(Tutorials.ActiveStepId);
        BoardWeekHandler.SkipEventTutorials();
    }

    /// <summary>
    /// The level check comes first, so a player below the unlock level gets NotEligible even after
    /// the start. With the level reached and a start at 1000, the time 999 gives ComingSoon and
    /// 1000 gives Running.
    /// </summary>
    private void UpdatePopupState() =>
        SetPopupState(
            !BoardWeekHandler.IsUnlockLevelReached(_weekConfig) ? PopupState.NotEligible
            : DateUtils.GetCurrentUnixMilliseconds() >= _weekConfig.EventStartUnix ? PopupState.Running
            : PopupState.ComingSoon
        );

    private void SetPopupState(PopupState state)
    {
        // UpdateEveryFrame gets here in each frame, so this return keeps the texts from being
        // rebuilt and the player data from being saved every time.
        if (state == _popupState)
            return;
        // Set before the parts are drawn, because ShowEventDescription and MarkPopupAsShownToday
        // read the field.
        _popupState = state;

        var finished = state == PopupState.Finished;
        GrandPrizeParent.SetActive(!finished);
        EventDescriptionText.Node.SetActive(!finished);
        Countdown.Node.SetActive(!finished);
        EventEndDescriptionParent.SetActive(finished);
        InfoButton.Node.SetActive(state == PopupState.Running);
        PlayButtonText.Text = Localizer.GetText(state == PopupState.Running ? "key_play" : "key_ok");
        if (finished)
        {
            ShowEndTextsAndRemainingRewards();
            return;
        }
        ShowEventDescription();
        MarkPopupAsShownToday();
    }

    private void ShowEventDescription()
    {
        var descriptionKey = _popupState switch
        {
            PopupState.Running => "popup_start_desc",
            PopupState.NotEligible => "popup_start_underlevel_desc",
            _ => "popup_start_teaser_desc",
        };
        // The theme's text holds "[0]" where the unlock level belongs; for level 12 it becomes
        // "12".
        EventDescriptionText.Text = _eventTheme.GetText(descriptionKey).Replace("[0]", $"{_weekConfig.EventLevel}");
    }

    private void MarkPopupAsShownToday()
    {
        // The two flags are kept per day and independently. A teaser that turns into the
        // invitation while open sets both, as each state change comes through here.
        var today = _boardWeekEntity.GetOrAddDayEntityOfToday();
        if (_popupState == PopupState.Running)
            today.StartPopupShown = true;
        else
            today.TeaserPopupShown = true;
        _boardWeekEntity.SavePlayerData();
    }

    private void ShowEndTextsAndRemainingRewards()
    {
        var isWon = _boardWeekEntity.IsAllLevelsCompleted;
        var textKeyPrefix = isWon ? "popup_won" : "popup_finish";
        // A won run keeps the picture that EventEndImage already has.
        if (!isWon)
            ShowEventPointInsteadOfTrophy();
        EventEndTitleText.Text = _eventTheme.GetText(textKeyPrefix + "_title");
        EventEndDescriptionText.Text = _eventTheme.GetText(textKeyPrefix + "_desc");
        if (Tutorials.ActiveStepId is TutorialStepId.BoardEventInfo or TutorialStepId.BoardEventPlay)
            FinishEventTutorials();
        ShowRemainingRewards();
        // Recorded on the run as soon as the end texts are drawn, not when the player closes the
        // popup.
        _boardWeekEntity.MarkEndPopupAsShown();
    }

    private void ShowEventPointInsteadOfTrophy() => EventEndImage.Sprite = _eventTheme.EventPoint;

    private void ShowRemainingRewards()
    {
        // Emblem and leftovers exclude each other: the emblem is visible only when there are no
        // rewards to hand over.
        var hasLeftovers = _remainingRewards.Rewards.Count > 0;
        EventEndEmblem.SetActive(!hasLeftovers);
        RemainingRewardsParent.SetActive(hasLeftovers);
        RemainingRewardsText.Text = _eventTheme.GetText("popup_leftovers");
        _remainingRewards.Rewards.CreateRewardViews(RemainingRewardsList);
    }
}
