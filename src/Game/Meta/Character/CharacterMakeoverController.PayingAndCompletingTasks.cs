namespace RibbonRoom;

// Completes a makeover task: pays for it, saves it, and plays its animation.
public sealed partial class CharacterMakeoverController
{
    /// <summary>
    /// Saves the task, grants its reward and spends its price, or changes nothing if an error occurs. Also does nothing if the task is
    /// already completed.
    /// </summary>
    /// <param name="optionIndex">-1 for a task without options.</param>
    public void CompleteAndPayForTask(MakeoverTask task, int optionIndex)
    {
        if (!Wallet.CanAfford(CollectableType.Coin, task.CoinAmount))
            return;
        var rewards = CurrentGame.ChangeSaveOrRestore(() => SaveTaskAsCompletedAndPaid(task, optionIndex));
        if (rewards == null)
            return;
        GameRoot.RewardFlights.PendingMakeoverRewards = rewards.Rewards;
        Log.RunAndLogErrors(() => CurrentGame.HomeUI?.MakeoverButton.UpdateUI());
        Log.RunAndLogErrors(() => GameRoot.Instance.CloudSaves.StartSaveUpload(CurrentGame.Player!));
    }

    /// <returns>The granted rewards, or null if the task is already completed.</returns>
    private GrantedRewards? SaveTaskAsCompletedAndPaid(MakeoverTask task, int optionIndex)
    {
        var savedOptionIndex = optionIndex == NoSelectedOptionIndex ? 0 : optionIndex;
        var completedTask = _savedMakeoverProgress.TryAddCompletedTask(task, savedOptionIndex);
        if (completedTask == null)
            return null;
        var rewards = MakeoverRewardHandler.GrantTaskRewards(task);
        Log.RunAndLogErrors(() => GameRoot.AvatarPortraitController.RenderPortraitAgain(task.Level, isVisitingCharacter: false));
        Log.RunAndLogErrors(() => ReportTaskCompleted(completedTask, optionIndex));
        PayForTask(task);
        return rewards;
    }

    private void PayForTask(MakeoverTask task)
    {
        LogManager.Log($"Coin Decreased after meta task complete {task.TaskNo}");
        Wallet.TrySpend(
            CollectableType.Coin,
            task.CoinAmount,
            task.GetReasonForAnalytics(),
            isCounterAlreadyUpdated: IsPriceDeductedFromCoinCounter
        );
        IsPriceDeductedFromCoinCounter = false;
    }

    public void ReportTaskCompleted(CompletedMakeoverTaskEntity completedTask, int selectedOptionIndex)
    {
        var selection = selectedOptionIndex switch
        {
            0 => "A",
            1 => "B",
            2 => "C",
            _ => "",
        };
        EventBus<AnalyticsEvents.MakeoverTaskCompleted>.Raise(
            new(
                TimedEventId: 0,
                _savedMakeoverProgress.MetaLevel,
                completedTask.TaskNo,
                selection,
                IsAdShown: false,
                _paymentScreenForAnalytics
            )
        );
    }

    /// <summary>A task without options is completed as soon as the camera has zoomed in.</summary>
    private void CompleteTaskIfItHasNoOptions(MakeoverTask task)
    {
        if (!_isVisitingCharacter && !task.HasOptions())
            CompleteTask(task, -1).FireAndForget();
    }

    private async Task CompleteTask(MakeoverTask task, int optionIndex)
    {
        using var inputBlock = InputBlocker.Block();
        try
        {
            CompleteAndPayForTask(task, optionIndex);
            await PlayTaskAnimation(task.Visuals ?? new(), showResultDuringAnimation: ShowResult);
            ShowResult();
        }
        finally
        {
            // Returns to the home screen even after an error, so that the player can try again.
            if (!IsDestroyed)
            {
                Log.RunAndLogErrors(CloseTaskOptions);
                BoardSceneController.Instance!.HomeScreenService!.HomeUIController.EndMakeoverTask(task);
            }
        }

        void ShowResult()
        {
            ShowOutfitAfterTask(task, hasShadow: true);
            UpdatePosture();
        }
    }

    private async Task PlayTaskAnimation(MakeoverTaskVisuals visuals, Action showResultDuringAnimation)
    {
        if (AnimatedCharacter!.FindTaskAnimation(visuals.TaskAnimationName) is not { } animation)
        {
            var needsNoAnimation = visuals.HasOptions && visuals.TaskAnimationName == MakeoverTaskAnimationName.None;
            if (!needsNoAnimation)
                LogManager.LogWarning("animation is none! Check scriptable!");
            return;
        }

        if (visuals.SkinChangeDelayMs >= 0)
            _ = Tween.CallAfter(visuals.SkinChangeDelayMs / 1000f, showResultDuringAnimation, Node);
        await animation.Play(AnimatedCharacter, visuals.TaskImage);
    }
}
