namespace RibbonRoom;

// Taps queue up tiles, and the hammer works through them. Each hit is in the record before the hammer lands.
public sealed partial class GuessWhoMainPopup
{
    private const string SmashClip = "SMASH";

    /// <summary>From the start of its clip until the hammer lands.</summary>
    private const float SecondsToImpact = 0.24f,
        /// <summary>From the last hammer's blow until more are offered: its hole is worth a look first.</summary>
        OfferDelaySeconds = 0.5f;

    /// <summary>The tile that is being hit, and those that wait.</summary>
    private readonly List<GuessWhoTileView> _tilesToBreak = [];

    /// <summary>Finds on their way to the list.</summary>
    private int _flyingItemCount;

    private void OnTileClicked(GuessWhoTileView tile)
    {
        if (tile.Cell.IsDestroyed || _tilesToBreak.Contains(tile) || tile.Wall != _wall)
            return;
        var hasHammerForTile = GuessWhoHandler.HasEventCurrency() && GuessWhoHandler.GetEventCurrencyAmount() >= _tilesToBreak.Count;
        if (!hasHammerForTile)
        {
            Handler.OpenOfferIfDue(SpecialOfferOccasion.NoCurrencyTriggerTap);
            ShowHintText("key_no_hammer", tile.Node.WorldPosition);
            PlayPunchAnimation(CurrencyIcon.Node);
            return;
        }
        // In the lesson this opens the case, so that the first hit is its first.
        Lessons.NotifyStepDone(TutorialStepId.FeatureOpenOne);
        _tilesToBreak.Add(tile);
        // Who taps ahead is in a hurry, until all her tiles are down.
        HammerFigure.Speed = _tilesToBreak.Count > 1 ? 2 : 1;
        if (_tilesToBreak.Count == 1)
            BreakQueuedTiles().FireAndForget();
    }

    private async Task BreakQueuedTiles()
    {
        while (_tilesToBreak.Count > 0)
        {
            var tile = _tilesToBreak[0];
            var (foundItem, wallRewards) = GuessWhoHandler.BreakTile(tile.Cell);
            // The case moves on at once; what follows is only shown.
            if (wallRewards != null)
                BlockInput();
            if (foundItem != null)
                _flyingItemCount++;
            var wasLastHammer = !GuessWhoHandler.HasEventCurrency();
            await PlayHammerSmash(tile);
            _wall.UpdateTilesAround(tile);
            if (foundItem != null)
            {
                // What she tapped ahead may have been for this very thing. It stays whole, and she keeps the hammers.
                _tilesToBreak.Clear();
                FlyFoundItemToList(foundItem, wallRewards).FireAndForget();
                return;
            }
            _tilesToBreak.Remove(tile);
            if (wasLastHammer)
                await OfferMoreHammers();
        }
    }

    private async Task OfferMoreHammers()
    {
        if (Handler.HasOffer)
        {
            BlockInput();
            await Async.Delay(OfferDelaySeconds, DestroyToken);
            UnblockInput();
        }
        Handler.OpenOfferIfDue(SpecialOfferOccasion.NoCurrencyTriggerAuto);
    }

    private async Task PlayHammerSmash(GuessWhoTileView tile)
    {
        HammerFigure.Node.SetActive(true);
        HammerFigure.Node.WorldPosition = tile.Node.WorldPosition;
        // It swings back towards the middle, or its head would leave the screen.
        HammerFigure.Node.Flipped = tile.Node.WorldPosition.X > Node.WorldPosition.X;
        HammerFigure.PlayClip(SmashClip);
        await Async.Delay(SecondsToImpact / HammerFigure.Speed, DestroyToken);
        Effects.Play("TileBurst", tile.Node.WorldPosition, Node);
        SoundEffects.Play(SoundController.Sounds.BoardItemRemoveJelly);
    }

    /// <summary>A find shows itself and flies to its place in the list. With the last one the wall is done.</summary>
    private async Task FlyFoundItemToList(GuessWhoTileArea.Item found, GrantedRewards? solved)
    {
        try
        {
            var thing = _wall.TakeItemNode(found, Node);
            SoundEffects.Play(SoundController.Sounds.TaskGoReady);
            Effects.Play("CollectSparks", thing.WorldPosition);
            var target = SearchedItemRow
                .Node.GetComponentsInChildren<GuessWhoSearchedItemView>()
                .First(target => target.ItemId == found.ID);
            await AnimationLoop.Named("Found").StartAnimation(thing).WaitForEnd(DestroyToken);
            _ = thing.Rotate(0, 0.45f).SetEase(Ease.InOutSine);
            _ = thing.ScaleTo(target.Image.Node.Size.Y / Math.Max(thing.Size.X, thing.Size.Y), 0.45f).SetEase(Ease.InQuad);
            await thing.Jump(target.Node.WorldPosition, 0.5f, 1, 0.45f).SetEase(Ease.InOutSine).WaitForEnd(DestroyToken);
            thing.Destroy();
            Effects.Play("HitBurst", target.Node.WorldPosition);
            target.AddFoundItem();
        }
        finally
        {
            _flyingItemCount--;
        }
        var count = SearchedItemRow.Node.GetComponentsInChildren<GuessWhoSearchedItemView>().Sum(target => target.FoundCount);
        ProgressBar.SetText(count, ProgressBar.Max);
        await ProgressBar.AnimateToValueAndWait(count, new ProgressBarBase.Options());
        if (solved != null)
            await PlayWallCompletion(solved);
    }
}
