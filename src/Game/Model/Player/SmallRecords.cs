namespace RibbonRoom;

/// <summary>Which discovery boxes the player has had.</summary>
public partial class DiscoveryBoxEntity
{
    public List<int> ClaimedNewItemBoxSetIds = [];
    public bool FirstShow;
}

/// <summary>The safe that collects gems while tasks are done.</summary>
public partial class PiggyBankEntity : IRunsOut
{
    public bool SeenPiggyBankInfoPopupBefore;
    public int WaitingPiggyBankGems;
    public int PiggyBankLastTaskId;
    public int PiggyBankTotalGemCount;
    public int PiggyBankSliderLastValue;
    public int PiggyBankLevel;
    public bool ShowPiggyOnStart;
    public int PiggyBankMainLevel;
    public int PiggyBankMainLevelLateUpdated;
    public long FullPiggyBankPopupEndTime;
    public int NextLevelPiggyBankGems;

    /// <summary>From when and up to how much it is filled, as it was when its first gems went in.</summary>
    public SafeLevelMinMaxGem? BegunSize;

    /// <summary>Tells what it holds now from what it held before.</summary>
    public int TimesEmptied;

    public DoubtfulTime? DoubtfulTime { get; set; }

    long IRunsOut.EndsAt
    {
        get => FullPiggyBankPopupEndTime;
        set => FullPiggyBankPopupEndTime = value;
    }

    public bool IsWaitingGemsAvailable() => WaitingPiggyBankGems > 0;
}

/// <summary>The player's letters with a coupon.</summary>
public partial class CouponEntity
{
    /// <summary>Those that she has opened, until they are paid.</summary>
    public List<CouponItem> CouponItems = [];

    /// <summary>Those that this game was paid for, oldest first: her other devices may have the same.</summary>
    public List<string> PaidIDs = [];
}

/// <summary>One such letter.</summary>
public class CouponItem
{
    public string CouponID = "";
    public bool IsOpened;

    /// <summary>The whole coupon, from the tap on its claim until it is paid.</summary>
    public CouponModel? Coupon;
}
