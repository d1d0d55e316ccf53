namespace RibbonRoom;

// The player can replace the cards of an opened pack a few times, until the replacements are refilled.
public sealed partial class CardPackHandler
{
    public int RemainingCardReplacementCount => Math.Max(0, PackConfig.SlotCount - AlbumEntity.RewardReplaceCount);

    public bool AreCardReplacementsEnabled => PackConfig is { UseReplace: true, SlotCount: > 0 };

    public long MsUntilCardReplacementsRefill => AlbumEntity.RewardReplaceResetTime - DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>Replaces all cards of the pack, which uses up one of the replacements.</summary>
    public void ReplaceCardsInPack()
    {
        AlbumEntity.RewardReplaceCount++;
        if (RemainingCardReplacementCount == 0)
            AlbumEntity.RewardReplaceResetTime = DateUtils.GetCurrentUnixMilliseconds() + PackConfig.SlotResetEndTime;
        PickAndSaveCardsInPack();
        EventRaiser.RequestPlayerDataSave();
    }

    public int GetCardReplacementGemPrice() =>
        PackConfig.GetCardReplacementGemPrice(RemainingCardReplacementCount > 0 ? AlbumEntity.RewardReplaceCount : 0);

    public void RefillCardReplacementsAndRemoveExpiredJokers()
    {
        if (PackConfig.SlotCount > 0 && AlbumEntity.RewardReplaceCount >= PackConfig.SlotCount)
            RefillCardReplacementsIfDue();
        if (handler.AlbumConfig.UseJokerTimer)
            RemoveExpiredJokers();
    }

    private void RefillCardReplacementsIfDue()
    {
        // After a correction of the clock, the saved reset time may be too far in the future, so the wait is limited.
        long latest = DateUtils.GetCurrentUnixMilliseconds() + PackConfig.SlotResetEndTime;
        AlbumEntity.RewardReplaceResetTime = Math.Min(AlbumEntity.RewardReplaceResetTime, latest);
        if (MsUntilCardReplacementsRefill > 0)
            return;
        AlbumEntity.RewardReplaceCount = 0;
        EventBus<CardAlbumEvents.CardReplacementsRefilled>.Raise(new());
    }
}
