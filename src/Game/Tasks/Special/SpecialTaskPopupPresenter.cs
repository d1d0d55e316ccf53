/*
 * Runs the story popup as a sequence of steps kept in Model.PopupStep. Open creates the presenter,
 * Initialize picks the first step, and each accepted tap goes through OnContinueClicked to
 * UpdatePopup, which does the work of the new step. The view draws the pages, while the presenter
 * changes the player's tasks, raises events and drives the reward flights. Accepting leaves its
 * task in the model for the Eject step. Eject and RewardsFly close the popup themselves.
 */
namespace RibbonRoom;

/// <summary>Why the story popup was opened.</summary>
public enum SpecialTaskPopupState
{
    Story,
    RewardInfo,
    FinishedReward,
}

/// <summary>The pages of the story popup; each tap turns to the next.</summary>
public enum SpecialTaskPopupStep
{
    /// <summary>
    /// The order of the values carries meaning. A tap adds one to the step, and all steps from
    /// BoxArrives on count as the finished reward, so a step inserted elsewhere changes both.
    /// </summary>
    RewardInfo,
    Story,
    Accepted,
    Eject,
    Closed,
    BoxArrives,
    BoxOpens,
    RewardsFly,
}

/// <summary>The chapter that the story popup shows, and its page.</summary>
public class SpecialTaskPopupModel(SpecialTaskData chapter, BoardEntity boardEntity) : IModel
{
    public SpecialTaskData SpecialTaskData { get; } = chapter;

    public BoardEntity BoardEntity { get; } = boardEntity;

    public SpecialTaskPopupStep PopupStep { get; set; }

    public BoardTaskItem? BoardTaskItem { get; set; }
}

/// <summary>Tells a chapter's story, takes the player's promise, and at the end opens the reward.</summary>
public class SpecialTaskPopupPresenter : PresenterBase<SpecialTaskPopupView, SpecialTaskPopupModel>
{
    private BoardScrollableAreaController _strip = null!;
    /// <summary>
    /// Only handed on to be shown when the box opens; nothing is granted from it here.
    /// </summary>
    private Payment _paid = new();

    public bool IsRewardInfo => Model.PopupStep == SpecialTaskPopupStep.RewardInfo;

    public bool IsStory => Model.PopupStep == SpecialTaskPopupStep.Story;

    public bool IsGoalCompletedPopup => Model.PopupStep >= SpecialTaskPopupStep.BoxArrives;

    private SpecialTaskData Chapter => Model.SpecialTaskData;

    private static RewardFlights Flights => MasterController.Instance!.Flights;

    /// <param name="paid">What the finished chapter's chest will show.</param>
    public static void Open(SpecialTaskData chapter, SpecialTaskPopupState state, Payment? paid = null)
    {
        var board = Live.ShownBoard!;
        PopupManager.Open<SpecialTaskPopupPresenter>(
            presenter => presenter.Initialize(chapter, board.BoardScrollableAreaController!, board.BoardEntity, state, paid),
            "SpecialTaskPopup"
        );
    }

    public void Initialize(
        SpecialTaskData specialTaskData,
        BoardScrollableAreaController boardScrollableAreaController,
        BoardEntity boardEntity,
        SpecialTaskPopupState specialTaskPopupState,
        Payment? paid
    )
    {
        // Without a payment the box opens on an empty one, so the later steps need no null check.
        _paid = paid ?? new();
        // The model must exist before UpdatePopup, which writes the step into it and reads the
        // chapter from it.
        Model = new(specialTaskData, boardEntity);
        _strip = boardScrollableAreaController;
        UpdatePopup(
            specialTaskPopupState switch
            {
                SpecialTaskPopupState.Story => SpecialTaskPopupStep.Story,
                SpecialTaskPopupState.RewardInfo => SpecialTaskPopupStep.RewardInfo,
                _ => SpecialTaskPopupStep.BoxArrives,
            }
        );
    }

    /// <summary>
    /// Reward info and the finished chest have their own names. The steps between them, from the
    /// story to the customer's flight, share the last one.
    /// </summary>
    public string GetPopupName() =>
        IsRewardInfo ? "special_task_reward_info"
        : IsGoalCompletedPopup ? "special_task_completed"
        : "special_task_accepted";

    public void OnContinueClicked()
    {
        // What the box gives stays in view for a moment, however quickly the player taps on.
        bool isTooSoon = Model.PopupStep == SpecialTaskPopupStep.BoxOpens && !Flights.AreEpisodesSeen;
        // Reward info is a page on its own: a tap closes it, although the next value of the enum
        // is Story. Eject and RewardsFly ignore taps, because their own code closes the popup.
        if (IsRewardInfo)
            View.ClosePopupClick();
        else if (Model.PopupStep is not (SpecialTaskPopupStep.Eject or SpecialTaskPopupStep.RewardsFly) && !isTooSoon)
            UpdatePopup(Model.PopupStep + 1);
    }

    /// <summary>The card's reward box flies into the popup.</summary>
    public void InvokeSpecialTaskPopupRewardAnimation(Node animatedTransform)
    {
        // The area is set before the box starts to move.
        Flights.SetAnimationArea(View.MovingAnimationParent);
        WithInputBlocked(View.BringBox(animatedTransform, Chapter)).Forget();
    }

    /// <summary>
    /// The task passed in has already run up to its first await when the hold is taken. The using
    /// statement releases the hold when the step ends, even if it throws, so input cannot stay
    /// blocked.
    /// </summary>
    private static async Task WithInputBlocked(Task step)
    {
        using var hold = ScreenInput.Hold();
        await step;
    }

    private void UpdatePopup(SpecialTaskPopupStep step)
    {
        // Stored before the step's work starts, so that IsStory, GetPopupName and the tap check
        // already answer for the new page.
        Model.PopupStep = step;
        switch (step)
        {
            case SpecialTaskPopupStep.RewardInfo:
                View.ShowRewardInfo(Chapter);
                break;
            case SpecialTaskPopupStep.Story:
                View.ShowStory(Chapter);
                break;
            case SpecialTaskPopupStep.Accepted:
                View.ShowAccepted(Chapter);
                // The accepted task is kept in the model, because SendCustomerToCard needs it one
                // tap later.
                Model.BoardTaskItem = SpecialTaskChapter.Accept(Chapter, Model.BoardEntity, _strip.BoardController!.BoardData);
                _strip.RemoveItems(ScrollableItemType.SpecialTaskIcon);
                break;
            case SpecialTaskPopupStep.Eject:
                WithInputBlocked(SendCustomerToCard()).Forget();
                break;
            case SpecialTaskPopupStep.BoxArrives:
                View.ShowFinished();
                // Tells listeners that the animation is running. ReleaseRewards raises the
                // matching event with false, so the two must stay paired.
                EventBus<SpecialTaskEvents.SpecialTaskAnimationStatusChange>.Raise(new(IsActive: true));
                EventBusRaiser.SaveBoard();
                break;
            case SpecialTaskPopupStep.BoxOpens:
                // The view opens the box and calls back with the place from which the rewards pour
                // out.
                WithInputBlocked(View.OpenBox(origin => Flights.PourOut(_paid, origin))).Forget();
                break;
            case SpecialTaskPopupStep.RewardsFly:
                ReleaseRewards();
                break;
        }
    }

    /// <summary>
    /// Adds the card, lets a frame pass, brings the card into focus and only then measures it for
    /// the flight. The flying figure is destroyed just before the card is made visible, so the
    /// customer is not seen twice.
    /// </summary>
    private async Task SendCustomerToCard()
    {
        var card = _strip.BoardTaskController.AddChapterCard(Model.BoardTaskItem!);
        await Async.NextFrame(Life);
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new(card.Node));
        // The customer aims at the card's final place, not at where it is gliding.
        card.Body!.KillTweens(complete: true);
        await View.Eject(card.CharAnimGraphic.Node).Wait(Life);
        View.CharHolder.Destroy();
        card.SetVisibility(true);
        card.PlayIdleAnimation();
        View.ClosePopupClick();
    }

    private void ReleaseRewards()
    {
        // The flights start while the popup is still open. Only after it has closed are the auto
        // spawners released and the strip's icons for special tasks processed again.
        Flights.Fly();
        EventBus<SpecialTaskEvents.SpecialTaskAnimationStatusChange>.Raise(new(IsActive: false));
        TaskServices.Features?.Tell<ICoinCurrencyHandler>(nameof(ICoinCurrencyHandler.CurrencyCollectVisualUpdate), feature =>
            feature.CurrencyCollectVisualUpdate()
        );
        View.ClosePopupClick();
        _strip.BoardController!.ReleaseAutoSpawners();
        _strip.SpecialTaskIconCreator?.ProcessSpecialTaskIconCreation();
    }
}
