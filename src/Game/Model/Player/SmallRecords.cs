namespace RibbonRoom.Model;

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

/// <summary>The letters with a coupon that the player has opened.</summary>
public partial class CouponEntity
{
    public List<CouponItem> CouponItems = [];
}

/// <summary>One such letter.</summary>
public class CouponItem
{
    public string CouponID = "";
    public bool IsOpened;

    /// <summary>The whole coupon, from the tap on its claim until it is paid.</summary>
    public RibbonRoom.Coupons.CouponModel? Coupon;
}
