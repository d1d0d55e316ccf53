namespace RibbonRoom;

/// <summary>Which discovery boxes the player has had.</summary>
public partial class DiscoveryBoxEntity
{
    public List<int> ClaimedNewItemBoxSetIds = [];
    public bool FirstShow;
}

/// <summary>The safe that collects gems while tasks are done.</summary>
public partial class PiggyBankEntity : IExpiring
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
    public SafeSize? BegunSize;

    /// <summary>Tells what it holds now from what it held before.</summary>
    public int TimesEmptied;

    public UnverifiedTime? DoubtfulTime { get; set; }

    long IExpiring.EndsAt
    {
        get => FullPiggyBankPopupEndTime;
        set => FullPiggyBankPopupEndTime = value;
    }

    public bool HasWaitingGems() => WaitingPiggyBankGems > 0;
}

/// <summary>The player's letters with a coupon.</summary>
public partial class CouponEntity
{
    /// <summary>Letters of years. Their ids travel with every save.</summary>
    private const int MaxPaidIds = 200,
        MaxPaidLetters = 10;

    /// <summary>Those that she has opened, until they are paid.</summary>
    public List<CouponItem> CouponItems = [];

    /// <summary>Those that this game was paid for, oldest first: her other devices may have the same.</summary>
    public List<string> PaidIDs = [];

    /// <summary>The last of them: should another device's game take this one's place, she finds them there.</summary>
    public List<CouponModel> PaidLetters = [];

    public void MarkCouponPaid(CouponModel coupon)
    {
        PaidIDs.Add(coupon.CouponId);
        PaidIDs.RemoveRange(0, Math.Max(0, PaidIDs.Count - MaxPaidIds));
        PaidLetters.Add(coupon);
        PaidLetters.RemoveRange(0, Math.Max(0, PaidLetters.Count - MaxPaidLetters));
        CouponItems.RemoveAll(item => item.CouponID == coupon.CouponId);
    }

    /// <summary>What a game that gives way was paid, and this one was not, can be claimed again; answers whether there is any.</summary>
    public bool AddUnpaidCouponsFrom(CouponEntity? replacedSave)
    {
        if (replacedSave == null)
            return false;
        var claimedCoupons = replacedSave.CouponItems.Select(item => item.Coupon).OfType<CouponModel>();
        var missingCoupons = claimedCoupons.Concat(replacedSave.PaidLetters ?? []).Where(IsMissing).ToList();
        CouponItems.RemoveAll(item => missingCoupons.Exists(coupon => coupon.CouponId == item.CouponID));
        CouponItems.AddRange(missingCoupons.Select(coupon => new CouponItem { CouponID = coupon.CouponId, Coupon = coupon }));
        return missingCoupons.Count > 0;

        bool IsMissing(CouponModel coupon)
        {
            var isClaimed = CouponItems.Exists(item => item is { Coupon: not null } && item.CouponID == coupon.CouponId);
            return !isClaimed && !PaidIDs.Contains(coupon.CouponId);
        }
    }
}

/// <summary>One such letter.</summary>
public class CouponItem
{
    public string CouponID = "";
    public bool IsOpened;

    /// <summary>The whole coupon, from the tap on its claim until it is paid.</summary>
    public CouponModel? Coupon;
}
