namespace RibbonRoom;

/// <summary>
/// Offers to exchange outdated items on the board for a reward. Each version of an item chain is offered for exchange once.
/// </summary>
public sealed class ArchiveItemsPopupHandler : IAutoPopupHandler
{
    /// <summary>True while task rewards are flying, or while the chest of a completed level has not been opened.</summary>
    private static bool IsTaskDeliveryInProgress =>
        CurrentGame.RewardFlights.AreRewardsFlying
        || CurrentGame.PendingLevelUpRewards.ArePending
        || CurrentGame.TaskStrip is { CustomerTaskController.Completion.AreRewardsFlying: true };

    /// <summary>True if the tutorial about archived spawners can open. The exchange is offered after it.</summary>
    private static bool IsArchiveTutorialDue =>
        Tutorials.IsStepPending(TutorialStepId.ArchiveInfo) && !Tutorials.IsStepPostponed(TutorialStepId.OpenBagForArchive);

    public PopupRequest? GetDuePopupRequest()
    {
        if (IsTaskDeliveryInProgress || IsArchiveTutorialDue)
            return null;
        var chainVersion = CurrentGame.ItemChains.ArchivedItemExchange.ChainVersionsWithUnshownTask.FirstOrDefault(
            new ItemChainArchiver(CurrentGame.ItemChains).CanArchiveChainVersion
        );
        if (chainVersion is null)
            return null;
        return new(PopupPriority.RequestedByPlayer, () => ArchiveItemsPopup.Open(chainVersion))
        {
            RequiredScreen = ScreenType.Gameplay,
            PopupKey = chainVersion.VersionId,
        };
    }
}
