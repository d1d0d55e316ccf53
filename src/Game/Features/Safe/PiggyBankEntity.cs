namespace RibbonRoom;

// How the safe fills, and what is left of it when it has been opened.
public partial class PiggyBankEntity
{
    /// <summary>The values of <see cref="PiggyBankLevel"/>.</summary>
    public const int Filling = 0,
        Buyable = 1,
        Full = 2;

    private const int LastTaskOfRound = 49;

    public bool IsFullCountdownStarted() => FullPiggyBankPopupEndTime != 0;

    public long GetRemainingOfferTime() => FullPiggyBankPopupEndTime - DateUtils.CurrentMillisecond();

    public bool IsFull(SafeData safe) => PiggyBankLevel == Full || PiggyBankTotalGemCount >= safe.GetCurrentMax(this);

    /// <summary>Puts gems in. They wait for their flight to the icon, which takes place at home.</summary>
    /// <param name="keepsOverflow">What a full safe cannot take is kept for the time after its offer.</param>
    public void AddGems(SafeData safe, int gems, bool keepsOverflow)
    {
        if (PiggyBankLastTaskId > LastTaskOfRound)
            PiggyBankLastTaskId = 0;
        BegunSize ??= safe.SizeOf(this);
        int room = safe.GetCurrentMax(this) - PiggyBankTotalGemCount;
        if (gems > room)
        {
            WaitingPiggyBankGems = Math.Max(0, WaitingPiggyBankGems + room);
            PiggyBankTotalGemCount += room;
            PiggyBankLevel = Full;
            if (WaitingPiggyBankGems > 0)
                ShowPiggyOnStart = true;
            else if (keepsOverflow)
                NextLevelPiggyBankGems += gems;
            return;
        }

        WaitingPiggyBankGems += gems;
        PiggyBankTotalGemCount += gems;
        if (PiggyBankLevel == Filling && PiggyBankTotalGemCount >= safe.GetCurrentMin(this))
            Reach(Buyable);
        else if (PiggyBankLevel == Buyable && PiggyBankTotalGemCount >= safe.GetCurrentMax(this))
            Reach(Full);
        PiggyBankLastTaskId++;
    }

    private void Reach(int level)
    {
        (PiggyBankLevel, ShowPiggyOnStart) = (level, true);
        EventBus<ReportEvent.SafeInfo>.Raise(new(CurrentGame.Player!));
    }

    /// <summary>Empties the safe. Its size stays, and so do the gems that had found no room.</summary>
    public void Reset()
    {
        (FullPiggyBankPopupEndTime, DoubtfulTime, BegunSize) = (0, null, null);
        PiggyBankTotalGemCount = PiggyBankSliderLastValue = WaitingPiggyBankGems = PiggyBankLastTaskId = PiggyBankLevel = 0;
        TimesEmptied++;
    }

    /// <summary>The next safe is larger; the largest repeats.</summary>
    public void Upgrade(int totalLevelCount)
    {
        Reset();
        PiggyBankMainLevel = Math.Clamp(PiggyBankMainLevel + 1, 0, Math.Max(0, totalLevelCount - 1));
    }
}
