namespace RibbonRoom;

// From the tap on a card's button to the next customer.
public partial class BoardTaskController
{
    private const float RequestDelay = 0.4f;
    private const float RequestDelayBeforeInterstitial = 1.1f;

    private int _serves,
        _deliveries;
    private bool _isSettling;

    /// <summary>From the tap on "Done!" until the next customers stand there, and an ad has had its moment.</summary>
    public bool IsServing => _serves > 0;

    /// <summary>Somebody has been served, and what she pays has yet to land.</summary>
    public bool IsDelivering => _deliveries > 0;

    private static AdController? Ads => AdController.Instance;

    public async Task Serve(BoardTaskItemController card)
    {
        _serves++;
        try
        {
            await SettleAndShow(card);
        }
        finally
        {
            _serves--;
        }
    }

    /// <summary>The record comes first. All else shows it, and may end anywhere: whoever is open there and has no card comes in.</summary>
    private async Task SettleAndShow(BoardTaskItemController card)
    {
        var (board, task) = (GetBoard()!, card.BoardTaskItem);
        using var still = _strip.HoldStill();
        var served = Settle(task);
        _deliveries++;
        var landed = Task.CompletedTask;
        bool isQuiet = false;
        try
        {
            board.IsLevelUp = served.CompletesLevel;
            if (served.CompletesLevel)
                SceneController.Instance!.ScreenNavigator.HoldUntilLevelUp();
            card.ShowServed();
            // Whoever wanted the same things sees at once that they are gone.
            UpdateBoardTasks();
            board.LightDoneableCells();
            using (task.BoardTaskType == BoardTaskType.Special ? ScreenInput.Hold(this) : null)
            {
                await board.FlyToCard(served.Places, card);
                card.Thank(served.ChapterReward);
            }
            _strip.MakeRoomForItemsOf(task);
            // The pieces start from where the card then is.
            await Async.NextFrame(Life);
            (float lastCoinLeaves, landed) = board.FlyPay(task, card.CoinAppearParent);
            await Async.Delay(lastCoinLeaves, Life);
            EventBusRaiser.BoardItemStatusChange(updateBoardTask: true);
            await card.Leave();
        }
        finally
        {
            if (!IsDestroyed)
            {
                Collect(landed, still, served.CompletesLevel).Forget();
                await _strip.CloseUp(card);
                // A level's chest comes before everything else, but short tasks don't wait for it.
                isQuiet = (task.IsShort || !IsChestWaiting) && await ShowOpenTasks(Entrance.Walking);
            }
        }
        if (task.BoardTaskType != BoardTaskType.Special && (task.IsShort || !IsChestWaiting))
            await AskAndTeach(task, isQuiet);
    }

    /// <summary>Whoever follows her is found meanwhile, but doesn't push in before she has paid.</summary>
    private ServedTask Settle(BoardTaskItem task)
    {
        _isSettling = true;
        try
        {
            return ServedTask.Settle(task, _boardEntity!, _boardData, _eventEntity);
        }
        finally
        {
            _isSettling = false;
        }
    }

    /// <summary>
    /// When all has landed, the strip is free, and a level's chest opens unless its last star has done that. Without one it is the moment
    /// for what the delivery has led to, such as the offer to trade in what nobody wants any more.
    /// </summary>
    private async Task Collect(Task landed, IDisposable still, bool completesLevel)
    {
        await landed;
        still.Dispose();
        _deliveries--;
        if (completesLevel)
            GetBoard()?.OpenWaitingLevelUp();
        else
            PopupManager.LookAgain();
    }

    /// <summary>The moment for a rating, for an ad and for the next lesson.</summary>
    private async Task AskAndTeach(BoardTaskItem served, bool isQuiet)
    {
        bool mayAdvertise = Ads?.CanInterstitialBeShown(isMeta: false, !served.IsShort) ?? false;
        bool waitsForAd = mayAdvertise && served.BoardTaskType != BoardTaskType.Sweeper;
        await Async.Delay(waitsForAd ? RequestDelayBeforeInterstitial : RequestDelay, Life);
        ArrangeRateUsNative(!isQuiet || mayAdvertise);
        if (mayAdvertise)
        {
            Ads?.ShowInterstitial(
                served.BoardTaskType == BoardTaskType.Short ? ReportEvent.TriggerPrefix.ShortTask : ReportEvent.TriggerPrefix.Board
            );
            // It comes with the next frame, and never into a lesson.
            await Async.NextFrame(Life);
        }
        else
            Ads?.PassOverInterstitial();
        EventBus<TaskEvent.NextTasksShown>.Raise(new(served));
    }

    private void ArrangeRateUsNative(bool rateUsPopupWontBeShown)
    {
        if (Ads is not { } ads)
            return;
        var (mayAsk, enqueue) = rateUsPopupWontBeShown ? ads.ShowRateUsPopupPermissions() : (true, false);
        if (mayAsk && GameState != SceneController.State.TUTORIAL && _eventEntity == null)
            NativeRateUsController.Current?.AskIfDue(enqueue: enqueue);
    }
}
