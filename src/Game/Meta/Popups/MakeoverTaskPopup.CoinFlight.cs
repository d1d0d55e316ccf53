/*
 * Decides what a tap on the pay button does and plays the payment. On the board it sends the
 * player home and leaves the price check to the makeover task sequence; at home it opens the popup
 * for earning coins if they fall short, and otherwise runs AnimatePaymentAndStartTask. That method
 * waits for the coin flights, shrinks the button, shows the check mark, closes the popup and hands
 * the task to the sequence. FlyCoinsToPayButton creates one FlyingPaymentCoin per piece of the
 * price.
 */
namespace RibbonRoom;

// The pay button, and the coins that fly to it. The coins are spent later, when the task is saved as completed.
public sealed partial class MakeoverTaskPopup
{
    private const int MaxFlyingCoins = 8;
    private const float SecondsBetweenCoins = 0.05f,
        ButtonShrinkSeconds = 0.18f,
        CheckMarkScaleAnimationSeconds = 0.3f;

    public Node PriceCoinImage = null!;

    public void OnPayClicked()
    {
        var scene = BoardSceneController.Instance!;
        var home = scene.HomeScreenService!;
        if (CurrentGame.IsBoardShown)
        {
            var payment = new MakeoverPayment(_shownTask, ScreenForAnalytics: "board");
            scene.ScreenNavigator.GoHome(onHomeShown: () => home.MakeoverTaskSequence.StartIfAffordable(payment));
        }
        else if (_playerCoins < _shownTask.CoinAmount)
        {
            Close();
            EarnCoinsPopup.Open(hasTooFewCoins: true);
        }
        else
        {
            AnimatePaymentAndStartTask(home).FireAndForget();
        }
    }

    private async Task AnimatePaymentAndStartTask(HomeScreenService home)
    {
        // The animation steps run in wrappers that log errors, so a broken animation doesn't keep
        // the task from starting.
        Log.RunAndLogErrors(() => Tutorials.NotifyOfStepActionDone(TutorialStepId.FirstMakeover));
        using var inputBlock = InputBlocker.Block();
        await Async.RunAndLogErrors(() => FlyCoinsToPayButton(home.CoinCounter));
        await Async.RunAndLogErrors(() => PayButton.Node.ScaleTo(0, ButtonShrinkSeconds).SetEase(Ease.InBack).WaitForEnd(DestroyToken));
        Log.RunAndLogErrors(ShowCheckMark);
        // This is 0.45 s: 0.3 s for the check mark to grow and 0.15 s to look at it.
        await Async.Delay(CheckMarkScaleAnimationSeconds * 1.5f, DestroyToken);
        Log.RunAndLogErrors(() => Close(withoutSound: true));
        // The flying coins have already lowered the counter, so the sequence is told that the
        // price is off it.
        home.MakeoverTaskSequence.Start(new(_shownTask, ScreenForAnalytics: "meta", IsDeductedFromCoinCounter: true));
    }

    private Task FlyCoinsToPayButton(Node coinCounter)
    {
        // A price of 5 gives 5 coins, 300 gives 8, and 0 still gives 1.
        var coinCount = Math.Clamp(_shownTask.CoinAmount, 1, MaxFlyingCoins);
        List<Task> coinFlights = [];
        foreach (var coin in FlyingRewardPiece.SplitIntoPieces(_shownTask.CoinAmount, coinCount, intervalSeconds: SecondsBetweenCoins))
        {
            var flyingCoin = ViewFactory.Create<FlyingPaymentCoin>("MetaTaskCoin", Node);
            coinFlights.Add(flyingCoin.FlyToPayButton(coin, coinCounter.WorldPosition, PriceCoinImage));
        }
        return Task.WhenAll(coinFlights);
    }

    private void ShowCheckMark()
    {
        CheckMark.SetActive(true);
        CheckMark.SetScale(0);
        CheckMark.ScaleTo(1, CheckMarkScaleAnimationSeconds).SetEase(Ease.OutBack);
        SoundEffects.Play(SoundController.Sounds.MetaTaskTick);
    }
}

/// <summary>A coin that flies from the coin counter to the button that pays for a makeover task.</summary>
public sealed class FlyingPaymentCoin : Component
{
    private const float FlightSeconds = 0.5f,
        MaxPathOffsetX = 1.3f;

    public SpriteSheetAnimation CoinSpinAnimation = null!;

    public async Task FlyToPayButton(FlyingRewardPiece piece, Vector2 startPosition, Node targetCoinImage)
    {
        Node.WorldPosition = startPosition;
        // The coin stays at scale 0, and so invisible, until its turn; the counter drops as it
        // takes off rather than when it lands.
        Node.SetScale(0);
        await Async.Delay(piece.DelaySeconds, DestroyToken);
        CurrentGame.CurrencyCounters?.ShowCoinChange(-piece.Amount);
        CoinSpinAnimation.StartAnimation();

        var to = targetCoinImage.WorldPosition;
        // The path bends 45% of the way along, shifted by a random 0.2 to 1.3 in X.
        var bend = Vector2.Lerp(startPosition, to, 0.45f) + new Vector2(Rng.PickInRangeForVisualEffect(0.2f, MaxPathOffsetX), 0);
        _ = Node.ScaleTo(1, FlightSeconds / 3).SetEase(Ease.OutBack);
        await Node.FollowPath([bend, to], FlightSeconds).SetEase(Ease.InSine).WaitForEnd(DestroyToken);

        var isEverySecondCoin = piece.Index % 2 == 0;
        if (isEverySecondCoin)
            SoundEffects.Play(SoundController.Sounds.CollectCoin);
        VisualEffects.Play("HitBurst", to);
        Node.Destroy();
    }
}
