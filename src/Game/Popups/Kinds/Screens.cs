namespace VevazAzovaz.Popups;

// The popups behind the counters, and the archive's.
public static partial class PopupManager
{
    /// <summary>It comes back where it was left, at home as on a board.</summary>
    public static void EnqueueEnergyPopup()
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequestForceTriggered(PopupType.Energy, () =>
            Factory.ShowEnergyPopup(false, true)
        );
        request.AvailableOnGameScenes = new HashSet<ScreenType> { CurrentScreen };
        Enqueue(request);
    }

    public static void ShowEnergyPopup(bool isUserClick, bool isWaitingPopup, bool passValid) =>
        ShowNow(
            PopupType.Energy,
            () => Factory.ShowEnergyPopup(isUserClick, isWaitingPopup),
            () => ValidEnergyPopup(isUserClick, passValid)
        );

    public static void ShowEarnCoinsPopup(bool isInsufficientCoin, bool openGameplay) =>
        ShowNow(
            PopupType.EarnCoins,
            () => Factory.Show<EarnCoinsPopup>(true, popup => popup.Initialize(isInsufficientCoin, openGameplay)),
            () => Board?.EventEntity == null && !IsPopupActive<EarnCoinsPopup>()
        );

    public static void ShowArchivePopup(ItemLinkModel itemLink, Node iconTransform, ArchiveTaskScrollableIconModel model) =>
        ShowNow(PopupType.ArchiveTask, () => Factory.OpenArchivePopup(itemLink, iconTransform, model));

    public static void EnqueueArchivePopup(ItemLinkModel itemLink) =>
        EnqueueForced(
            PopupType.ArchiveTask,
            () => Factory.OpenArchivePopup(itemLink, null, null),
            null,
            () => CanIntroduceArchive(itemLink)
        );

    private static bool ValidEnergyPopup(bool isUserClick, bool passValid) =>
        !IsPopupActive<EnergyPopup>()
        && (passValid || !isUserClick || (Board?.EventEntity?.GetSpecialEnergy() ?? BoardEntity.User.Energy) == 0);

    /// <summary>A customer's rewards still fly, or the level that they completed has yet to be celebrated.</summary>
    private static bool IsDeliveryUnderway =>
        MasterController.Instance
            is { MasterAnimationController.Animating: true }
                or { BoardEntity.User.TempLevelUpPopupInfo.Set: true }
                or { WaitingLevelUpDismissEvent.NewLevelData: not null };

    /// <summary>A chain is not offered for the archive while a task that cannot be replaced still asks for its items.</summary>
    private static bool CanIntroduceArchive(ItemLinkModel link)
    {
        var tasks = BoardEntity.BoardTask;
        return !IsAnyPopupActive()
            && !IsDeliveryUnderway
            && !Lessons.IsPending(TutorialIndex.ArchiveInfo)
            && !tasks.ActiveTasks.Exists(task => IsBinding(task) && task.AsksFor(link));

        bool IsBinding(BoardTaskItem task) =>
            task.IsSweeperTask
            || (task.BoardTaskType == BoardTaskType.TimeLimited && tasks.TimeLimitedTaskEntity?.IsTimeLimitedTaskExpired() == false)
            || (task.BoardTaskType == BoardTaskType.GemIndex && task.CreatedAtLevel > 0 && task.CreatedAtLevel < BoardEntity.User.Level);
    }
}

public sealed partial class PopupFactory
{
    private const float ArchiveIntroDelay = 0.4f;

    public void ShowEnergyPopup(bool isUserClick, bool isWaitingPopup) => Show<EnergyPopup>(isUserClick, popup => popup.Initialize(
                IsMeta,
                Board,
                // The gift is for the moment when she can't go on without it.
                Lessons.IsPending(TutorialIndex.FreeRefill)
                    && !Board.IsEventBoard
                    && Live.Player!.User.Energy <= 0,
                isWaitingPopup,
                isUserClick
            ));

    /// <summary>Without the strip's icon and its model the task is introduced; with them it is claimed.</summary>
    public void OpenArchivePopup(ItemLinkModel itemLink, Node? iconTransform, ArchiveTaskScrollableIconModel? model) =>
        Show<ArchivePopup>(
            false,
            popup =>
            {
                if (model == null)
                    popup.SetArrivalDelay(ArchiveIntroDelay);
                popup.Initialize(Board, itemLink, iconTransform, model);
            },
            PopupParentType.HeightScaled
        );
}

public sealed partial class PopupManagerRouter : IEventReceiver<CameraEvent.CameraChangeCompletedPostEvent>
{
    /// <summary>A chain retires at home, with the level-up; its offer is made when the player is back at the board.</summary>
    public void OnEvent(CameraEvent.CameraChangeCompletedPostEvent e)
    {
        if (Live.ShownBoard?.EventEntity is { IsProgressPopupShown: false })
            PopupManager.Open<BoardEventProgressPopup>(popup => popup.Initialize(), byItself: true);
        if (PopupManager.IsGameplayActive)
            PopupManager.Manners.EndVisit();
        // Whoever went elsewhere has done without what was to return after the shop.
        PopupManager.RemoveRequest(PopupType.Energy, PopupType.BoosterBuy, PopupType.ItemTree);
        PopupManager.ForgetOtherScreens();
        if (!PopupManager.IsGameplayActive || TutorialController.Instance.IsActiveTutorialExists())
            return;
        PopupManager.TriggerRequestIfExists(PopupType.ArchiveTask);
        // A race rests until its next sprint is announced, and the board's coins don't count so long. Where there is nothing to say this is
        // no pass: the first one is measured.
        if (PopupManager.WillPopupOpen())
            PopupManager.InvokePopups();
    }
}
