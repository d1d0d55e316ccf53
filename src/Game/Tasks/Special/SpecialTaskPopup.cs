namespace RibbonRoom;

/// <summary>The pages of the story popup; each tap turns to the next.</summary>
public enum SpecialTaskPopupStep
{
    RewardInfo,
    Story,
    Accepted,
    Eject,
    BoxArrives,
    BoxOpens,
    RewardsFly,
}

/// <summary>Tells a chapter's story, takes the player's promise, and at the end opens the reward.</summary>
public sealed partial class SpecialTaskPopup : BasePopup
{
    private BoardController _board = null!;
    private SpecialTaskData _chapter = null!;
    private SpecialTaskPopupStep _step;
    private BoardTaskItem? _task;
    private GrantedRewards _paid = new();

    private BoardScrollableAreaController Strip => _board.BoardScrollableAreaController;

    private static RewardFlights Flights => MasterController.Instance!.Flights;

    /// <summary>Its chest may hold some, which begins to run when the player has seen it.</summary>
    public override bool GrantsUnlimitedEnergy => _step >= SpecialTaskPopupStep.BoxArrives;

    /// <summary>Who leaves the story finds the customer waiting on the strip. What was promised or earned goes on as by a tap.</summary>
    public override Action BackAction => _step <= SpecialTaskPopupStep.Story ? ClosePopupClick : TurnPage;

    /// <param name="step">The page with which it begins.</param>
    /// <param name="paid">What the finished chapter's chest will show.</param>
    public static void Open(SpecialTaskData chapter, SpecialTaskPopupStep step, GrantedRewards? paid = null) =>
        PopupManager.Open<SpecialTaskPopup>(popup => popup.Initialize(chapter, step, paid));

    public void Initialize(SpecialTaskData chapter, SpecialTaskPopupStep step, GrantedRewards? paid)
    {
        (_board, _chapter, _paid) = (CurrentGame.ShownBoard!, chapter, paid ?? new());
        Show(step);
    }

    public override string GetName() =>
        _step switch
        {
            SpecialTaskPopupStep.RewardInfo => "special_task_reward_info",
            >= SpecialTaskPopupStep.BoxArrives => "special_task_completed",
            _ => "special_task_accepted",
        };

    public override void ClosePopupClick() => Close(isSilent: true);

    public void TurnPage()
    {
        // What the box gives stays in view for a moment, however quickly the player taps on.
        bool isTooSoon = _step == SpecialTaskPopupStep.BoxOpens && !Flights.AreEpisodesSeen;
        if (_step == SpecialTaskPopupStep.RewardInfo)
            ClosePopupClick();
        else if (_step is not (SpecialTaskPopupStep.Eject or SpecialTaskPopupStep.RewardsFly) && !isTooSoon)
            Show(_step + 1);
    }

    private static async Task WithInputBlocked(Task step)
    {
        using var hold = ScreenInput.Hold();
        await step;
    }

    private void Show(SpecialTaskPopupStep step)
    {
        _step = step;
        switch (step)
        {
            case SpecialTaskPopupStep.RewardInfo:
                ShowRewardInfo();
                break;
            case SpecialTaskPopupStep.Story:
                ShowStory();
                break;
            case SpecialTaskPopupStep.Accepted:
                ShowAccepted();
                _task = SpecialTaskChapter.Accept(_chapter, _board.BoardEntity, _board.BoardData);
                Strip.RemoveItems(ScrollableItemType.SpecialTaskIcon);
                break;
            case SpecialTaskPopupStep.Eject:
                WithInputBlocked(SendCustomerToCard()).Forget();
                break;
            case SpecialTaskPopupStep.BoxArrives:
                FinishedPanel.Node.SetActive(true);
                EventBus<SpecialTaskEvents.SpecialTaskAnimationStatusChange>.Raise(new(IsActive: true));
                EventBusRaiser.SaveBoard();
                break;
            case SpecialTaskPopupStep.BoxOpens:
                WithInputBlocked(OpenBox()).Forget();
                break;
            case SpecialTaskPopupStep.RewardsFly:
                ReleaseRewards();
                break;
        }
    }

    private async Task SendCustomerToCard()
    {
        var card = Strip.BoardTaskController.AddChapterCard(_task!);
        await Async.NextFrame(Life);
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new(card.Node));
        // The customer aims at the card's final place, not at where it is gliding.
        card.Body!.KillTweens(complete: true);
        await Eject(card.CharAnimGraphic.Node).Wait(Life);
        CharHolder.Destroy();
        card.SetVisibility(true);
        card.PlayIdleAnimation();
        ClosePopupClick();
    }

    private void ReleaseRewards()
    {
        Flights.Fly();
        EventBus<SpecialTaskEvents.SpecialTaskAnimationStatusChange>.Raise(new(IsActive: false));
        TaskServices.Features?.Tell<ICoinCurrencyHandler>(nameof(ICoinCurrencyHandler.CurrencyCollectVisualUpdate), feature =>
            feature.CurrencyCollectVisualUpdate()
        );
        ClosePopupClick();
        _board.ReleaseAutoSpawners();
        Strip.SpecialTaskIconCreator?.ProcessSpecialTaskIconCreation();
    }
}
