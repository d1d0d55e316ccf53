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

    public PopupRequest? GetDuePopup()
    {
        if (IsTaskDeliveryInProgress || Lessons.IsPending(TutorialStepId.ArchiveInfo))
            return null;
        var link = CurrentGame.ItemChains.LinksWithNewArchiveTask.FirstOrDefault(CurrentGame.ItemChains.CanArchiveLink);
        if (link is null)
            return null;
        return new(PopupPriority.Hers, () => ArchivePopup.Open(link)) { RequiredScreen = ScreenType.Gameplay, PopupKey = link.LinkID };
    }
}
