namespace VevazAzovaz.Model;

public partial class BoardEntity
{
    /// <summary>Pays one offer of the endless chain.</summary>
    /// <returns>1 if unlimited energy was among it, else 0; then the gems and the energy paid.</returns>
    public int[] AddRewardsToEntity(EndlessTreasureOfferData offerData, string trigger)
    {
        var board = Live.MainBoard;
        int unlimited = 0,
            gems = 0,
            energy = 0;
        foreach (var item in offerData.Items)
        {
            if (item.ForceAsItem || board.GetBoardItemDataFallback(item.SetId, item.Level) is not BoardItemCollectable)
            {
                for (int i = 0; i < Math.Max(item.Quantity, 1); i++)
                    User.ChangeActiveRewards(item.SetId, item.Level, trigger, false);
            }
            else if (item.SetId == board.EnergySetID)
            {
                User.ChangeEnergy(item.Quantity, true, false);
                energy += item.Quantity;
            }
            else if (item.SetId == board.GemSetID)
            {
                User.ChangeGem(item.Quantity, true, false);
                gems += item.Quantity;
            }
            else if (item.SetId == board.CoinSetID)
            {
                User.ChangeCoin(item.Quantity, true, false, trigger);
            }
        }

        foreach (var booster in offerData.Boosters)
            User.ChangeBooster(booster.Id, booster.Quantity, trigger, false);
        if (
            offerData.UnlimitedEnergy is { Level: >= 1 } part
            && board.UnlimitedEnergyDurationByLevel.TryGetValue(part.Level, out long duration)
        )
        {
            AddUnlimitedEnergyDuration(duration);
            unlimited = 1;
        }
        EventBusRaiser.RewardAreaUIUpdate();
        return [unlimited, gems, energy];
    }

    /// <param name="addedDuration">In milliseconds.</param>
    public void AddUnlimitedEnergyDuration(long addedDuration)
    {
        var unlimited = User.UnlimitedEnergyEntity;
        if (!unlimited.Active)
        {
            MasterController.Instance?.SetUnlimitedEnergyCountDownPaused(true, false);
            (unlimited.StartedTimeStampMs, unlimited.Active) = (DateUtils.CurrentMillisecond(), true);
        }
        unlimited.Duration += addedDuration;
        EventBus<BoardEvent.SetUnlimitedEnergyDurationWaiting>.Raise(new() { Duration = addedDuration });
    }
}
