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
        var rewards = MakeoverTaskCompletion.CompleteAndPayForTask(
            _savedMakeoverProgress,
            task,
            optionIndex == NoSelectedOptionIndex ? null : optionIndex,
            _paymentScreenForAnalytics,
            IsPriceDeductedFromCoinCounter
        );
        if (rewards == null)
            return;
        IsPriceDeductedFromCoinCounter = false;
        GameRoot.RewardFlights.PendingMakeoverRewards = rewards.Rewards;
        Log.RunAndLogErrors(() => GameRoot.AvatarPortraitController.RenderPortraitAgain(task.Level, isVisitingCharacter: false));
        Log.RunAndLogErrors(() => CurrentGame.HomeUI?.MakeoverButton.UpdateUI());
        Log.RunAndLogErrors(() => GameRoot.Instance.CloudSaves.StartSaveUpload(CurrentGame.Player!));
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
