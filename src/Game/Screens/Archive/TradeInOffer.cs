namespace RibbonRoom;

/// <summary>Offers at the board to trade in what has had its day, once for each link.</summary>
public sealed class TradeInOffer : IPopupHandler
{
    /// <summary>A customer's rewards still fly, or the level that they completed has yet to be celebrated.</summary>
    private static bool IsDeliveryUnderway =>
        MasterController.Instance
            is { Flights.Animating: true }
                or { BoardEntity.User.TempLevelUpPopupInfo.Set: true }
                or { WaitingChest: not null }
        || CurrentGame.ShownBoard is { BoardScrollableAreaController.BoardTaskController.IsDelivering: true };

    public PopupRequest? GetPopup() =>
        !IsDeliveryUnderway
        && !Lessons.IsPending(TutorialIndex.ArchiveInfo)
        && CurrentGame.Chains.UntoldLinks.FirstOrDefault(CurrentGame.Chains.MayTradeIn) is { } link
            ? new(PopupPriority.Hers, () => ArchivePopup.Open(link)) { Screen = ScreenType.Gameplay, Key = link.LinkID }
            : null;
}
