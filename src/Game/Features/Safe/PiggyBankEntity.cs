namespace RibbonRoom;

// How the safe fills, and what is left of it when it has been opened.
public partial class PiggyBankEntity
{
    /// <summary>The values of <see cref="PiggyBankLevel"/>.</summary>
    public const int FillingState = 0,
        BuyableState = 1,
        FullState = 2;

    private const int MaxTaskIndex = 49;

    public bool IsOfferCountdownStarted() => FullPiggyBankPopupEndTime != 0;

    public long GetRemainingOfferMs() => FullPiggyBankPopupEndTime - DateUtils.GetCurrentMilliseconds();

    public bool IsFull(SafeData config) => PiggyBankLevel == FullState || PiggyBankTotalGemCount >= config.GetMaxGems(this);

    /// <summary>Puts gems in. They wait for their flight to the icon, which takes place at home.</summary>
    /// <param name="keepsOverflow">What a full safe cannot take is kept for the time after its offer.</param>
    public void AddGems(SafeData config, int gems, bool keepsOverflow)
    {
        if (PiggyBankLastTaskId > MaxTaskIndex)
            PiggyBankLastTaskId = 0;
        BegunSize ??= config.GetSafeSize(this);
        int room = config.GetMaxGems(this) - PiggyBankTotalGemCount;
        if (gems > room)
        {
            WaitingPiggyBankGems = Math.Max(0, WaitingPiggyBankGems + room);
            PiggyBankTotalGemCount += room;
            PiggyBankLevel = FullState;
            if (WaitingPiggyBankGems > 0)
                ShowPiggyOnStart = true;
            else if (keepsOverflow)
                NextLevelPiggyBankGems += gems;
            return;
        }

        WaitingPiggyBankGems += gems;
        PiggyBankTotalGemCount += gems;
        if (PiggyBankLevel == FillingState && PiggyBankTotalGemCount >= config.GetMinGemsToBuy(this))
            SetFillState(BuyableState);
        else if (PiggyBankLevel == BuyableState && PiggyBankTotalGemCount >= config.GetMaxGems(this))
            SetFillState(FullState);
        PiggyBankLastTaskId++;
    }

    private void SetFillState(int fillState)
    {
        PiggyBankLevel = fillState;
        ShowPiggyOnStart = true;
        EventBus<ReportEvents.SafeFilled>.Raise(new(CurrentGame.Player!));
    }

    /// <summary>Empties the safe. Its size stays, and so do the gems that had found no room.</summary>
    public void EmptySafe()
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

    /// <summary>The next safe is larger; the largest repeats.</summary>
    public void EmptyAndEnlargeSafe(int sizeCount)
    {
        EmptySafe();
        PiggyBankMainLevel = Math.Clamp(PiggyBankMainLevel + 1, 0, Math.Max(0, sizeCount - 1));
    }
}
