namespace RibbonRoom;

/// <summary>Completes a makeover task in the save.</summary>
public static class MakeoverTaskCompletion
{
    /// <summary>Saves the task, grants its reward and spends its price, or changes nothing if an error occurs.</summary>
    /// <param name="selectedOptionIndex">Null for a task without options.</param>
    /// <param name="isPriceDeductedFromCounter">True if the coin counter already shows the amount after the payment.</param>
    /// <returns>The granted rewards, or null if the player has too few coins or has already completed the task.</returns>
    public static GrantedRewards? CompleteAndPayForTask(
        PlayerSave player,
        MakeoverTask task,
        int? selectedOptionIndex,
        string paymentScreenForAnalytics,
        bool isPriceDeductedFromCounter = false
    )
    {
        if (!player.Wallet.CanAfford(CollectableType.Coin, task.CoinAmount))
            return null;
        return CurrentGame.ChangeSaveOrRestore(() =>
        {
            if (task.TaskNo == CurrentGame.MainBoardData.MakeoverData.GetFinalTaskNumber(task.Level))
                player.Meta.WaitingNewCharacter = true;
            if (player.Meta.TryAddCompletedTask(task, selectedOptionIndex ?? 0) == null)
                return null;
            var rewards = MakeoverRewardHandler.GrantTaskRewards(task);
            ReportTaskCompleted(player.Meta, task, selectedOptionIndex, paymentScreenForAnalytics);
            LogManager.Log($"Coin Decreased after meta task complete {task.TaskNo}");
            player.Wallet.TrySpend(
                CollectableType.Coin,
                task.CoinAmount,
                task.GetReasonForAnalytics(),
                isCounterAlreadyUpdated: isPriceDeductedFromCounter
            );
            return rewards;
        });
    }

    private static void ReportTaskCompleted(MetaEntity progress, MakeoverTask task, int? selectedOptionIndex, string paymentScreen)
    {
        var selectedOption = selectedOptionIndex switch
        {
            0 => "A",
            1 => "B",
            2 => "C",
            _ => "",
        };
        EventBus<AnalyticsEvents.MakeoverTaskCompleted>.Raise(
            new(TimedEventId: 0, progress.MetaLevel, task.TaskNo, selectedOption, IsAdShown: false, paymentScreen)
        );
    }
}
