namespace RibbonRoom;

// Taps queue up tiles, and the hammer works through them. Each hit is in the record before the hammer lands.
public sealed partial class GuessWhoMainPopup
{
    private const string HammerSmash = "SMASH";

    /// <summary>From the start of its clip until the hammer lands.</summary>
    private const float SecondsToImpact = 0.24f,
        /// <summary>From the last hammer's blow until more are offered: its hole is worth a look first.</summary>
        OfferDelay = 0.5f;

    /// <summary>The tile that is being hit, and those that wait.</summary>
    private readonly List<GuessWhoTileCellView> _smashed = [];

    /// <summary>Finds on their way to the list.</summary>
    private int _activeFoundTileAnimationCount;

    private void OnCellClicked(GuessWhoTileCellView tile)
    {
        if (tile.Cell.IsDestroyed || _smashed.Contains(tile) || tile.Wall != _wall)
            return;
        if (!Case.HaveEventCurrency() || Case.GetEventCurrencyAmount() < _smashed.Count)
        {
            Handler.Offer(SpecialOfferTriggerType.NoCurrencyTriggerTap);
            Say("key_no_hammer", tile.Node.WorldPosition);
            Shake(CurrencyIcon.Node);
            return;
        }
        // In the lesson this opens the case, so that the first hit is its first.
        Lessons.Finish(TutorialIndex.FeatureOpenOne);
        _smashed.Add(tile);
        // Who taps ahead is in a hurry, until all her tiles are down.
        Hammer.Speed = _smashed.Count > 1 ? 2 : 1;
        if (_smashed.Count == 1)
            MakeSmash().Forget();
    }

    private async Task MakeSmash()
    {
        while (_smashed is [var tile, ..])
        {
            var pick = Case.UpdateTileEntity(tile.Cell);
            // The case moves on at once; what follows is only shown.
            if (pick.Solved != null)
                Hold();
            if (pick.Found != null)
                _activeFoundTileAnimationCount++;
            var wasLastHammer = !Case.HaveEventCurrency();
            await PlayHammerSmash(tile);
            _wall.Break(tile);
            if (pick.Found is { } found)
            {
                // What she tapped ahead may have been for this very thing. It stays whole, and she keeps the hammers.
                _smashed.Clear();
                BringHome(found, pick.Solved).Forget();
                return;
            }
            _smashed.Remove(tile);
            if (wasLastHammer)
                await BecomeNoCurrencyAction();
        }
    }

    private async Task BecomeNoCurrencyAction()
    {
        if (Handler.HasOffer)
        {
            Hold();
            await Async.Delay(OfferDelay, Life);
            Release();
        }
        Handler.Offer(SpecialOfferTriggerType.NoCurrencyTriggerAuto);
    }

    private async Task PlayHammerSmash(GuessWhoTileCellView tile)
    {
        Hammer.Node.SetActive(true);
        Hammer.Node.WorldPosition = tile.Node.WorldPosition;
        // It swings back towards the middle, or its head would leave the screen.
        Hammer.Node.Flipped = tile.Node.WorldPosition.X > Node.WorldPosition.X;
        Hammer.Play(HammerSmash);
        await Async.Delay(SecondsToImpact / Hammer.Speed, Life);
        Effects.Play("TileBurst", tile.Node.WorldPosition, Node);
        SoundRaiser.Raise(SoundController.Sounds.BoardItemRemoveJelly);
    }

    /// <summary>A find shows itself and flies to its place in the list. With the last one the wall is done.</summary>
    private async Task BringHome(TileArea.Item found, GrantedRewards? solved)
    {
        try
        {
            var thing = _wall.TakeThing(found, Node);
            SoundRaiser.Raise(SoundController.Sounds.TaskGoReady);
            Effects.Play("CollectSparks", thing.WorldPosition);
            var target = Targets.Node.GetAllInChildren<GuessWhoTargetTileItemView>().First(target => target.ID == found.ID);
            await AnimationLoop.Named("Found").StartAnim(thing).Wait(Life);
            _ = thing.Rotate(0, 0.45f).With(Ease.InOutSine);
            _ = thing.ScaleTo(target.Image.Node.Size.Y / Math.Max(thing.Size.X, thing.Size.Y), 0.45f).With(Ease.InQuad);
            await thing.Jump(target.Node.WorldPosition, 0.5f, 1, 0.45f).With(Ease.InOutSine).Wait(Life);
            thing.Destroy();
            Effects.Play("HitBurst", target.Node.WorldPosition);
            target.OnItemArrive();
        }
        finally
        {
            _activeFoundTileAnimationCount--;
        }
        var count = Targets.Node.GetAllInChildren<GuessWhoTargetTileItemView>().Sum(target => target.Found);
        ProgressBar.SetText(count, ProgressBar.Max);
        await ProgressBar.SetFillAmountAsync(count, new ProgressBarBase.Options());
        if (solved != null)
            await FinishWall(solved);
    }
}
