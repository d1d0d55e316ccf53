namespace RibbonRoom;

/// <summary>Offers at the board to trade in what has had its day, once for each link.</summary>
public sealed class ArchiveOffer : IPopupHandler
{
    /// <summary>A customer's rewards still fly, or the level that they completed has yet to be celebrated.</summary>
    private static bool IsTaskDeliveryInProgress =>
        MasterController.Instance
            is { RewardFlights.IsAnimating: true }
                or { BoardEntity.User.TempLevelUpPopupInfo.Set: true }
                or { PendingLevelUpChest: not null }
        || CurrentGame.ShownBoard is { TaskStripController.BoardTaskController.AreRewardsFlying: true };

    public PopupRequest? GetDuePopup() =>
        !IsTaskDeliveryInProgress
        && !Lessons.IsPending(TutorialStepId.ArchiveInfo)
        && CurrentGame.ItemChains.LinksWithNewArchiveTask.FirstOrDefault(CurrentGame.ItemChains.CanArchiveLink) is { } link
            ? new(PopupPriority.Hers, () => ArchivePopup.Open(link)) { RequiredScreen = ScreenType.Gameplay, PopupKey = link.LinkID }
            : null;
}
