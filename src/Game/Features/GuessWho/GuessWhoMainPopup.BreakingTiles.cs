namespace RibbonRoom;

// The player can tap several tiles in advance, and the hammer breaks them one after the other. Each result is saved before the hammer hits
// the tile.
public sealed partial class GuessWhoMainPopup
{
    private const string HammerSmashClipName = "SMASH";
    private const float FoundItemFlightSeconds = 0.45f;

    /// <summary>The time from the start of the clip until the hammer hits the tile.</summary>
    private const float SecondsUntilHammerHitsTile = 0.24f,
        /// <summary>
        /// The time between the use of the last hammer and the offer for more hammers, so that the player can see what was behind the tile.
        /// </summary>
        HammerOfferDelaySeconds = 0.5f;

    /// <summary>The tile that is being broken, followed by the waiting tiles.</summary>
    private readonly List<GuessWhoTileView> _tilesToBreak = [];

    private int _flyingItemCount;

    private void OnTileClicked(GuessWhoTileView tile)
    {
        if (tile.Cell.IsTileBroken || _tilesToBreak.Contains(tile) || tile.WallView != _wallView)
            return;
        if (!HasHammerForAnotherTile())
        {
            ExplainMissingHammer(tile);
            return;
        }
        // Completing this tutorial step starts the event, so it must be completed before the first tile breaks.
        Tutorials.NotifyOfStepActionDone(TutorialStepId.FeatureOpenOne);
        var isBreakingOtherTile = _tilesToBreak.Count > 0;
        _tilesToBreak.Add(tile);
        // The hammer is faster while more tiles are waiting.
        HammerFigure.Speed = isBreakingOtherTile ? 2 : 1;
        if (!isBreakingOtherTile)
            RunOrClose(BreakQueuedTiles());
    }

    private bool HasHammerForAnotherTile()
    {
        // The first tile in the list is being broken, and its hammer is already spent. Only the other tiles still need a hammer.
        var hammersForWaitingTiles = Math.Max(0, _tilesToBreak.Count - 1);
        return GuessWhoHandler.GetEventCurrencyAmount() > hammersForWaitingTiles;
    }

    private void ExplainMissingHammer(GuessWhoTileView tile)
    {
        OpenSpecialOfferIfDue(EventOfferOpenReason.NoCurrencyTriggerTap);
        ShowHintText("key_no_hammer", tile.Node.WorldPosition);
        PlayPunchScaleAnimation(CurrencyIcon.Node);
    }

    private async Task BreakQueuedTiles()
    {
        while (_tilesToBreak.Count > 0)
        {
            var tile = _tilesToBreak[0];
            if (!TryBreakTile(tile, out var foundItem, out var wallRewards))
                return;
            // The save already contains the next wall, so no more tiles may be broken while the popup still shows the completed wall.
            // PlayWallCompletedAnimation ends the block.
            if (wallRewards != null)
                BlockInput();
            if (foundItem != null)
                _flyingItemCount++;
            var isHammerOfferDue = foundItem == null && !GuessWhoHandler.DoesPlayerHaveEventCurrency();
            await PlayHammerSmashAnimation(tile);
            _wallView.UpdateTileAndNeighbors(tile);
            if (foundItem != null)
            {
                // The player may have tapped the waiting tiles only to find this item. These taps are canceled, so they cost no hammers.
                _tilesToBreak.Clear();
                RunOrClose(FlyAndCountFoundItem(foundItem, wallRewards));
                return;
            }
            _tilesToBreak.Remove(tile);
            if (isHammerOfferDue)
                await OfferMoreHammers();
        }
    }

    /// <summary>If breaking the tile fails, the player keeps the hammer and can tap the tile again.</summary>
    private bool TryBreakTile(GuessWhoTileView tile, out GuessWhoWall.Item? foundItem, out GrantedRewards? wallRewards)
    {
        (foundItem, wallRewards) = (null, null);
        try
        {
            (foundItem, wallRewards) = GuessWhoHandler.BreakTile(tile.Cell);
            return true;
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            _tilesToBreak.Clear();
            return false;
        }
    }

    private async Task OfferMoreHammers()
    {
        if (HasSpecialOffer)
        {
            BlockInput();
            await Async.Delay(HammerOfferDelaySeconds, DestroyToken);
            UnblockInput();
        }
        OpenSpecialOfferIfDue(EventOfferOpenReason.NoCurrencyTriggerAuto);
    }

    private async Task PlayHammerSmashAnimation(GuessWhoTileView tile)
    {
        HammerFigure.Node.SetActive(true);
        HammerFigure.Node.WorldPosition = tile.Node.WorldPosition;
        // The hammer's head points to the middle of the screen, because it would otherwise leave the screen.
        HammerFigure.Node.Flipped = tile.Node.WorldPosition.X > Node.WorldPosition.X;
        HammerFigure.PlayClip(HammerSmashClipName);
        await Async.Delay(SecondsUntilHammerHitsTile / HammerFigure.Speed, DestroyToken);
        VisualEffects.Play("TileBurst", tile.Node.WorldPosition, Node);
        SoundEffects.Play(SoundController.Sounds.BoardItemRemoveJelly);
    }

    /// <summary>Flies a found item to its place in the row of searched items. If it was the last one, the wall is completed.</summary>
    private async Task FlyAndCountFoundItem(GuessWhoWall.Item foundItem, GrantedRewards? wallRewards)
    {
        try
        {
            await PlayFoundItemFlight(foundItem);
        }
        finally
        {
            _flyingItemCount--;
        }
        await AnimateFoundItemProgressBar();
        if (wallRewards != null)
            await PlayWallCompletedAnimation(wallRewards);
    }

    private async Task PlayFoundItemFlight(GuessWhoWall.Item foundItem)
    {
        var itemNode = _wallView.MoveItemNodeToParent(foundItem, Node);
        SoundEffects.Play(SoundController.Sounds.TaskGoReady);
        VisualEffects.Play("CollectSparks", itemNode.WorldPosition);
        var target = ItemsToFindRow.Node.GetComponentsInChildren<GuessWhoItemToFindView>().First(target => target.ItemId == foundItem.ID);
        await AnimationPreset.GetByName("Found").StartAnimation(itemNode).WaitForEnd(DestroyToken);
        var scaleInList = target.ItemImage.Node.Size.Y / Math.Max(itemNode.Size.X, itemNode.Size.Y);
        _ = itemNode.RotateTo(0, FoundItemFlightSeconds).SetEase(Ease.InOutSine);
        _ = itemNode.ScaleTo(scaleInList, FoundItemFlightSeconds).SetEase(Ease.InQuad);
        await itemNode.Jump(target.Node.WorldPosition, 0.5f, 1, FoundItemFlightSeconds).SetEase(Ease.InOutSine).WaitForEnd(DestroyToken);
        itemNode.Destroy();
        VisualEffects.Play("HitBurst", target.Node.WorldPosition);
        target.IncreaseFoundCount();
    }

    private Task AnimateFoundItemProgressBar()
    {
        var foundItemCount = ItemsToFindRow.Node.GetComponentsInChildren<GuessWhoItemToFindView>().Sum(target => target.FoundCount);
        ProgressBar.UpdateProgressText(foundItemCount, ProgressBar.MaxValue);
        return ProgressBar.AnimateToValueAndWait(foundItemCount, new ProgressBarBase.Options());
    }
}
