namespace RibbonRoom;

/// <summary>Destroys bubbles and the items in them. <see cref="BubbleRules"/> decides when a bubble appears.</summary>
public sealed class BubblePopper(BoardSession session, ItemPlacer placer, Node boardNode)
{
    private const float AdDelayAfterBubblePopSeconds = 0.6f;

    /// <summary>A small extra item may appear in the same cell.</summary>
    public void DestroyBubbleAndItem(ItemController bubble, bool isPoppedByPlayer = false)
    {
        if (!bubble.IsOnBoard)
            return;
        var position = bubble.GetBoardPosition();
        BubbleRules.DestroyBubbleAndItem(position.SavedPosition, session.BoardData);

        placer.RemoveItemView(position);
        Log.RunAndLogErrors(() => PlayBubbleBurstEffect(position.Cell));
        if (isPoppedByPlayer)
            Log.RunAndLogErrors(CountPoppedBubbleAndShowAdIfDue);
        if (position.SavedPosition.Item != null)
            placer.ShowSavedItem(position, ItemOrigin.FromBubble);
    }

    public static void PlayBubbleBurstEffect(CellController cell) => VisualEffects.Play("BubbleBurst", cell.Node.WorldPosition);

    /// <summary>After a certain number of popped bubbles, an ad is shown after each further one, up to a limit for the session.</summary>
    private void CountPoppedBubbleAndShowAdIfDue()
    {
        CurrentGame.ProgramSession.PoppedBubbleCount++;
        if (!IsAdDueAfterPoppedBubble())
            return;
        Tween.CallAfter(
            AdDelayAfterBubblePopSeconds,
            () => AdController.Instance?.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.BubblePopped),
            boardNode
        );
    }

    private bool IsAdDueAfterPoppedBubble()
    {
        var counts = CurrentGame.ProgramSession;
        var config = session.BoardData.BubblesConfig;
        if (counts.PoppedBubbleCount < config.MinBubblePinCountForAd || session.User.Level < config.BubblePinMinLevel)
            return false;
        return counts.ShownInterstitialCount < config.SessionBubblePinAdLimit;
    }
}
