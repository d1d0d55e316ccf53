namespace RibbonRoom;

// Fills and empties the safe.
public partial class PiggyBankEntity
{
    /// <summary>The values of <see cref="PiggyBankLevel"/>.</summary>
    public const int FillingState = 0,
        BuyableState = 1,
        FullState = 2;

    private const int MaxGemRewardIndex = 49;

    public bool IsOfferCountdownStarted() => FullPiggyBankPopupEndTime != 0;

    public long GetRemainingOfferMs() => FullPiggyBankPopupEndTime - DateUtils.GetCurrentUnixMilliseconds();

    public bool IsFull(GemSafeRules rules) => PiggyBankLevel == FullState || PiggyBankTotalGemCount >= rules.GetMaxGems(this);

    /// <summary>Adds gems to the safe. They fly to its icon on the home screen later.</summary>
    /// <param name="keepsExcessForNextSafe">True if gems that don't fit into the full safe are kept until its offer has ended.</param>
    public void AddGems(GemSafeRules rules, int gems, bool keepsExcessForNextSafe)
    {
        ResetGemRewardIndexIfAboveMax();
        BegunSize ??= rules.GetGemLimits(this);
        int room = rules.GetMaxGems(this) - PiggyBankTotalGemCount;
        if (gems > room)
        {
            AddUnseenGems(room);
            PiggyBankLevel = FullState;
            HandleExcessGems(gems, keepsExcessForNextSafe);
            return;
        }

        AddUnseenGems(gems);
        UpdateFillState(rules);
        PiggyBankLastTaskId++;
    }

    private void ResetGemRewardIndexIfAboveMax()
    {
        if (PiggyBankLastTaskId > MaxGemRewardIndex)
            PiggyBankLastTaskId = 0;
    }

    /// <param name="gems">Negative if the safe contains more gems than its current size allows.</param>
    private void AddUnseenGems(int gems)
    {
        WaitingPiggyBankGems = Math.Max(0, WaitingPiggyBankGems + gems);
        PiggyBankTotalGemCount += gems;
    }

    private void HandleExcessGems(int gems, bool keepsExcessForNextSafe)
    {
        // Gems that were just added count as unseen. If there are no unseen gems, the safe was already full and nothing was added.
        if (HasUnseenGems())
            ShowPiggyOnStart = true;
        else if (keepsExcessForNextSafe)
            NextLevelPiggyBankGems += gems;
    }

    private void UpdateFillState(GemSafeRules rules)
    {
        if (PiggyBankLevel == FillingState && PiggyBankTotalGemCount >= rules.GetMinGemsToSellSafe(this))
            SetFillState(BuyableState);
        else if (PiggyBankLevel == BuyableState && PiggyBankTotalGemCount >= rules.GetMaxGems(this))
            SetFillState(FullState);
    }

    private void SetFillState(int fillState)
    {
        PiggyBankLevel = fillState;
        ShowPiggyOnStart = true;
        EventBus<AnalyticsEvents.GemSafeFilled>.Raise(new(CurrentGame.Player!));
    }

    /// <summary>Empties the safe. Its size stays the same, and gems that didn't fit are kept.</summary>
    public void ResetToEmpty()
    {
        FullPiggyBankPopupEndTime = 0;
        DoubtfulTime = null;
        BegunSize = null;
        PiggyBankTotalGemCount = 0;
        PiggyBankSliderLastValue = 0;
        WaitingPiggyBankGems = 0;
        PiggyBankLastTaskId = 0;
        PiggyBankLevel = FillingState;
        TimesEmptied++;
    }

    /// <summary>Empties the safe and makes it one size larger, up to the largest.</summary>
    public void EmptyAndEnlarge(int gemSafeSizeCount)
    {
        ResetToEmpty();
        PiggyBankMainLevel = Math.Clamp(PiggyBankMainLevel + 1, 0, Math.Max(0, gemSafeSizeCount - 1));
    }
}
