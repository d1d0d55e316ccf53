namespace RibbonRoom;

/// <summary>A makeover task for which the player has clicked the pay button.</summary>
/// <param name="ScreenForAnalytics">The screen on which the player has clicked it.</param>
/// <param name="IsDeductedFromCoinCounter">
/// True if the coin counter already shows the amount after the payment. The coins are spent when the task is completed.
/// </param>
public sealed record MakeoverPayment(MakeoverTask Task, string ScreenForAnalytics, bool IsDeductedFromCoinCounter = false);

/// <summary>
/// Plays a makeover task on the home screen, from the payment to the flight of its rewards and what follows. The last task of a character
/// is completed at the end of her reveal.
/// </summary>
public sealed class MakeoverTaskSequence : GameComponent
{
    private const int InterstitialDelayAfterMakeoverMs = 600;
    private const float RewardFlightTimeoutSeconds = 15;

    public HomeUIController HomeUIController = null!;
    public HomeCharacterScene CharacterScene = null!;
    public MakeoverRevealController RevealController = null!;

    private CharacterMakeoverController Character => CharacterScene.CharacterMakeoverController;

    private static PlayerSave Player => CurrentGame.Player!;

    private static MakeoverData MakeoverData => CurrentGame.MainBoardData.MakeoverData;

    private static RewardFlights RewardFlights => CurrentGame.RewardFlights;

    public void StartIfAffordable(MakeoverPayment payment)
    {
        if (Player.User.Coin >= payment.Task.CoinAmount)
            Start(payment);
    }

    public void Start(MakeoverPayment payment)
    {
        var isFinalTask = payment.Task.TaskNo == MakeoverData.GetFinalTaskNumber(payment.Task.Level);
        (isFinalTask ? PlayFinalTask(payment) : PlayTask(payment)).FireAndForget();
    }

    private async Task PlayTask(MakeoverPayment payment)
    {
        var selectedOptionIndex = await ZoomInAndLetPlayerChooseOption(payment);
        GrantedRewards? rewards = null;
        // Returns to the home screen even after an error, so that the player can try again.
        await Async.RunAndLogErrors(async () =>
        {
            using var inputBlock = InputBlocker.Block();
            rewards = CompleteAndPayForTask(payment, selectedOptionIndex);
            await Character.PlayTaskAnimation(payment.Task);
        });
        if (rewards == null)
            ReturnPriceToCoinCounter(payment);
        var hasCharacterBecomeHappy = await ReturnToHomeScreen(payment.Task);
        if (hasCharacterBecomeHappy)
            await CharacterScene.MoveHappyCharacterToStudio();
        ContinueAfterTask(rewards, hasCharacterBecomeHappy);
    }

    /// <returns>The index of the option, or null if the task has no options.</returns>
    private async Task<int?> ZoomInAndLetPlayerChooseOption(MakeoverPayment payment)
    {
        var task = payment.Task;
        try
        {
            var hidingUI = HomeUIController.HideUI();
            var choice = task.HasOptions() ? Character.LetPlayerChooseOption(task) : null;
            await hidingUI;
            await Character.ZoomInForTask(task);
            return choice == null ? null : await choice;
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            // Without the buttons, the player could not start the task again.
            HomeUIController.ShowUI().FireAndForget();
            ReturnPriceToCoinCounter(payment);
            throw;
        }
    }

    /// <summary>
    /// Saves the task, grants its reward and spends its price, or changes nothing if an error occurs. Also does nothing if the task is
    /// already completed.
    /// </summary>
    private static GrantedRewards? CompleteAndPayForTask(MakeoverPayment payment, int? selectedOptionIndex)
    {
        var rewards = MakeoverTaskCompletion.CompleteAndPayForTask(
            Player,
            payment.Task,
            selectedOptionIndex,
            payment.ScreenForAnalytics,
            payment.IsDeductedFromCoinCounter
        );
        if (rewards == null)
            return null;
        Log.RunAndLogErrors(() =>
            GameRoot.Instance.AvatarPortraitController.RenderPortraitAgain(payment.Task.Level, isVisitingCharacter: false)
        );
        Log.RunAndLogErrors(() => CurrentGame.HomeUI?.MakeoverButton.UpdateUI());
        Log.RunAndLogErrors(() => GameRoot.Instance.CloudSaves.StartSaveUpload(Player));
        return rewards;
    }

    /// <summary>Adds the price to the coin counter again, because the player has not paid for the task.</summary>
    private static void ReturnPriceToCoinCounter(MakeoverPayment payment)
    {
        if (payment.IsDeductedFromCoinCounter)
            CurrentGame.CurrencyCounters?.AddInFlightChange(CollectableType.Coin, -payment.Task.CoinAmount);
    }

    /// <returns>True if the task has made the character happy.</returns>
    private async Task<bool> ReturnToHomeScreen(MakeoverTask task)
    {
        var showingUI = HomeUIController.ShowUI();
        EventBus<HomeScreenEvents.MakeoverTaskCompleted>.Raise(new());
        await showingUI;
        var zoomingOut = Character.ZoomOutAfterTask(task);
        Tutorials.RequestStep(TutorialStepId.PlayLevelTwo);
        return await zoomingOut;
    }

    /// <summary>Lets the rewards fly, and opens the next task or an ad. If a level-up is pending, its chest comes first.</summary>
    private void ContinueAfterTask(GrantedRewards? rewards, bool hasCharacterBecomeHappy)
    {
        var isLevelUpPending = Player.User.IsLevelUpPending();
        var isSpeechDue = hasCharacterBecomeHappy && Tutorials.IsStepPending(TutorialStepId.CharacterLovesRoom);
        var opensNextTask = !isSpeechDue && MakeoverData.CanAffordTask(Player);
        if (rewards is not { Rewards.Count: > 0 })
        {
            if (opensNextTask)
                MakeoverTaskPopup.Open(isAutomatic: true);
            if (!isLevelUpPending)
                ShowInterstitial();
            return;
        }

        if (opensNextTask && !isLevelUpPending)
            PopupManager.OpenWhenIdle<MakeoverTaskPopup>(() => MakeoverTaskPopup.Open(isAutomatic: true));
        RewardFlights.FlyMakeoverRewards(rewards);
        if (!isLevelUpPending)
            ShowInterstitialAfterRewards().FireAndForget();
    }

    private static void ShowInterstitial() =>
        AdController.Instance?.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.HomeScreen, InterstitialDelayAfterMakeoverMs);

    private async Task ShowInterstitialAfterRewards()
    {
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => !RewardFlights.AreRewardsFlying, RewardFlightTimeoutSeconds, DestroyToken);
        ShowInterstitial();
    }

    private async Task PlayFinalTask(MakeoverPayment payment)
    {
        await HomeUIController.HideUI();
        await CharacterScene.WhiteFlash.Play(() =>
        {
            CharacterScene.MoveCharacterToRevealScene(payment.Task);
            RevealController.StartReveal(payment.Task, Character, CharacterScene.WhiteFlash, () => CompleteFinalTask(payment));
        });
    }

    /// <summary>
    /// Pays for the final task and opens its chest. Because the task is paid for only now, a player who leaves during the reveal keeps the
    /// coins and sees the reveal again.
    /// </summary>
    private void CompleteFinalTask(MakeoverPayment payment)
    {
        GrantedRewards? rewards = null;
        // Returns to the home screen even after an error, so that the player can try again.
        Log.RunAndLogErrors(() => rewards = CompleteAndPayForTask(payment, selectedOptionIndex: null));
        if (rewards == null)
            ReturnPriceToCoinCounter(payment);
        CharacterScene.ReturnCharacterFromRevealScene(payment.Task);
        HomeUIController.MakeoverButton.UpdateUI();
        if (Player.Meta.WaitingNewCharacter)
            MakeoverTaskPopup.OpenWithChest(rewards ?? new([]));
        HomeUIController.ShowUI().FireAndForget();
    }
}
