/*
 * Queues or opens the popups of the current board event: the event itself, its icon lesson, info,
 * progress and offer. PopupManager wraps each opening in a callback, mostly with a condition, and
 * the factory builds and initializes the popup when that callback runs. The router opens the
 * progress popup for an event board whose flag says it has not been shown.
 */
namespace VevazAzovaz.Popups;

// The popups of board events. Each is about the event that is current when it opens.
public static partial class PopupManager
{
    private const float ProgressIntroDelay = 0.8f;

    private static BoardEventHandler BoardEvents => MasterController.Instance.MasterFeatureHandler.BoardEventHandler;

    /// <summary>
    /// Looked up anew at each use, so a callback gets the event of the moment it runs. The caller
    /// must make sure there is one, as the null-forgiving mark checks nothing.
    /// </summary>
    private static EventBoardConfigItem CurrentBoardEvent => BoardEvents.GetCurrentBoardEventConfigItem()!;

    public static void EnqueueBoardEventPopup()
    {
        // The condition fails on an event board, and also when there is no board at all.
        var request = PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(
            PopupType.BoardEvent,
            () => Factory.ShowBoardEventPopup(CurrentBoardEvent, false),
            () => Board is { IsEventBoard: false } && BoardEvents.IsPopupDue()
        );
        // The player was there, so the farewell is hers.
        request.ComesByItself = BoardEvents.GetFinishWaitingEventBoardConfigItem() == null;
        Enqueue(request);
    }

    public static void EnqueueQueueBoardEventTutorial(Node icon)
    {
        // The icon can be destroyed while the request is queued, so whether it is alive is asked
        // in the condition and not here.
        var request = PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(
            PopupType.BoardEventTutorial,
            () => Lessons.Start(TutorialIndex.BoardEventIcon, [icon]),
            () => icon.IsAlive() && BoardEvents.IsEventPlayable()
        );
        request.Lesson = TutorialIndex.BoardEventIcon;
        Enqueue(request);
    }

    public static void ShowBoardEventPopupClick() =>
        ShowNow(PopupType.BoardEvent, () => Factory.ShowBoardEventPopup(CurrentBoardEvent, true), HasBoardEvent);

    public static void ShowBoardEventInfoPopup() =>
        ShowNow(
            PopupType.BoardEventInfo,
            () => Factory.Show<BoardEventInfoPopup>(true, popup => popup.Initialize(CurrentBoardEvent, BoardEvents.GetCurrentEventData()!)),
            HasBoardEvent
        );

    public static void ShowBoardEventProgressPopupClick() => ShowBoardEventProgress(true, 0);

    /// <summary>
    /// Unlike the click, this is reported as no user click and gives the popup an arrival delay of
    /// 0.8 instead of 0.
    /// </summary>
    public static void ShowBoardEventProgressPopup() => ShowBoardEventProgress(false, ProgressIntroDelay);

    /// <summary>Opens only on the event's own board, and only while it has something to sell.</summary>
    /// <param name="isUserClick">The player asked for it.</param>
    /// <param name="trigger">What led to it, for the report of a purchase; none for its own button.</param>
    public static bool ShowBoardEventOfferPopup(bool isUserClick, string trigger = "")
    {
        // The record and the package are fixed here and captured by the callback, while the
        // event's config is read only when the popup is built.
        if (Board?.EventEntity is not { } record || BoardEvents.GetOpenOffer() is not { } package)
            return false;
        ShowNow(PopupType.BoardEventOffer, () =>
            Factory.Show<BoardEventOfferPopup>(isUserClick, popup => popup.Initialize(package, CurrentBoardEvent, record, trigger))
        );
        // Tells the caller that the popup was requested; what ShowNow did with it is not looked
        // at.
        return true;
    }

    private static bool HasBoardEvent() => BoardEvents.GetCurrentEventData() != null;

    private static void ShowBoardEventProgress(bool userClick, float delay) =>
        ShowNow(PopupType.BoardEventProgress, () => Factory.Show<BoardEventProgressPopup>(userClick, popup =>
                {
                    popup.SetArrivalDelay(delay);
                    popup.Initialize(CurrentBoardEvent, BoardEntity, Board!.BoardData);
                    // Stays null when the board has no scroll area or no event icon in it.
                    popup.Origin = Board
                        .BoardScrollableAreaController?.Node.GetInChildren<BoardEventScrollableIconPresenter>()
                        ?.StarImage.Node;
                }), HasBoardEvent);
}

public sealed partial class PopupFactory
{
    public void ShowBoardEventPopup(EventBoardConfigItem config, bool userClick) =>
        Show<BoardEventPopup>(userClick, popup => popup.Initialize(config, Board.BoardEntity));
}

public sealed partial class PopupManagerRouter
{
    /// <summary>
    /// Does nothing without a scene or an event record, since the pattern does not match null. The
    /// flag is only read here.
    /// </summary>
    private static void IntroduceEventBoard()
    {
        if (SceneController.Instance?.BoardController.EventEntity is { IsProgressPopupShown: false })
            PopupManager.ShowBoardEventProgressPopup();
    }
}
