/*
 * Replaces a bubble by nothing or by a small leftover item, in the save first and then in the
 * views, and reports new bubbles to analytics. A pop by the player also adds to a session counter,
 * which decides with the player's level and the ads already shown whether an ad follows. The
 * counters live in the program session, not in this class.
 */
namespace RibbonRoom;

// Destroys bubbles, and reports those that <see cref="BubbleRules"/> adds after merges.
public partial class BoardController
{
    private const float AdDelayAfterBubblePopSeconds = 0.6f;

    /// <summary>
    /// A bubble without a bubble config is reported with the gem price -1, which keeps it apart
    /// from a price of 0.
    /// </summary>
    private void ReportCreatedBubble(ItemEntity bubble) =>
        EventBus<AnalyticsEvents.BubbleSpawned>.Raise(
            new(
                BoardItemData: FindItemData(bubble.SetID, bubble.Level)!,
                Reason: bubble.BubbleSpawnTrigger!,
                InitialLifetimeSeconds: Balance.BubblesConfigOfShownBoard.BubbleTimeSeconds,
                RemainingLifetimeSeconds: 0,
                InitialGemPrice: BoardData.GetBubbleConfig(bubble.ToItemInfo())?.ReqGemToSkip ?? -1,
                CurrentGemPrice: 0
            )
        );

    /// <summary>A small extra item may appear in the same cell.</summary>
    public void DestroyBubbleAndItem(ItemController bubble, bool isPoppedByPlayer = false)
    {
        // A bubble that has already left the board is ignored, because its former cell may hold
        // another item that the code below would overwrite.
        if (!bubble.IsOnBoard)
            return;
        // The position and the interaction status are read before the view is removed, because the
        // leftover item takes over both.
        var position = bubble.GetBoardPosition();
        var interactionStatus = bubble.PointerInput.CurrentInteractionStatus;
        var extraItemData = CurrencyItemRules.Instance.FindItemLeftByDestroyedBubble(BoardData);
        var extraEntity = extraItemData == null ? null : ItemEntityFactory.Create(extraItemData.ToItemInfo().ToSavedItem(), "bubble");
        // A null entity empties the cell. The save must change before ShowSavedItem runs below,
        // since that shows what is saved at the position.
        BoardPositionEntity.SetItems((position.SavedPosition, extraEntity));

        RemoveItemView(position);
        FollowUp.Run(() => PlayBubbleBurstEffect(position.Cell));
        if (isPoppedByPlayer)
            FollowUp.Run(CountPoppedBubbleAndShowAdIfDue);
        if (extraEntity != null)
            ShowSavedItem(position, ItemOrigin.FromBubble)?.PointerInput.SetInteractionStatus(interactionStatus);
        EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
    }

    public static void PlayBubbleBurstEffect(CellController cell) => VisualEffects.Play("BubbleBurst", cell.Node.WorldPosition);

    /// <summary>After a certain number of popped bubbles, an ad is shown after each further one, up to a limit for the session.</summary>
    private void CountPoppedBubbleAndShowAdIfDue()
    {
        // The current pop is counted before the check, so with a minimum of 3 the third pop is the
        // first that can lead to an ad.
        CurrentGame.ProgramSession.PoppedBubbleCount++;
        if (!IsAdDueAfterPoppedBubble())
            return;
        Tween.CallAfter(
            AdDelayAfterBubblePopSeconds,
            () => AdController.Instance?.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.BubblePopped),
            Node
        );
    }

    private bool IsAdDueAfterPoppedBubble()
    {
        var counts = CurrentGame.ProgramSession;
        var config = Balance.BubblesConfigOfShownBoard;
        if (counts.PoppedBubbleCount < config.MinBubblePinCountForAd || User.Level < config.BubblePinMinLevel)
            return false;
        // With a limit of 2, an ad is still due after one shown interstitial, but not after two.
        return counts.ShownInterstitialCount < config.SessionBubblePinAdLimit;
    }
}
