namespace RibbonRoom;

/// <summary>The discovery boxes that the player has received.</summary>
public partial class DiscoveryBoxEntity
{
    public List<int> ClaimedNewItemBoxSetIds = [];
    public bool FirstShow;
}

/// <summary>The safe that collects gems while the player completes tasks.</summary>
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

    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long FullPiggyBankPopupEndTime;
    public int NextLevelPiggyBankGems;

    /// <summary>
    /// The numbers of gems at which the safe can be bought and at which it is full. They are saved when the first gems are added, so that a
    /// new config does not change them.
    /// </summary>
    public GemSafeLimits? BegunSize;

    /// <summary>How often the safe was emptied. Purchases contain this number to identify the safe's contents.</summary>
    public int TimesEmptied;

    public AbsenceMeasuredBySystemClock? DoubtfulTime { get; set; }

    long IExpiring.EndsAtMs
    {
        get => FullPiggyBankPopupEndTime;
        set => FullPiggyBankPopupEndTime = value;
    }

    public bool HasUnseenGems() => WaitingPiggyBankGems > 0;
}

/// <summary>The player's coupons, which arrive by mail.</summary>
public partial class CouponEntity
{
    /// <summary>
    /// The maximum lengths of the lists of granted coupons. The lists are part of every upload, so they must not grow forever.
    /// </summary>
    private const int MaxSavedGrantedCouponIds = 200,
        MaxSavedGrantedCoupons = 10;

    /// <summary>The coupons that the player has claimed and that are not granted yet.</summary>
    public List<SavedCoupon> CouponItems = [];

    /// <summary>The ids of the coupons granted in this save, oldest first.</summary>
    public List<string> PaidIDs = [];

    /// <summary>The most recently granted coupons. If another device's save replaces this one, they are copied to it.</summary>
    public List<Coupon> PaidLetters = [];

    public void MarkCouponGranted(Coupon coupon)
    {
        PaidIDs.Add(coupon.CouponId);
        PaidIDs.RemoveRange(0, Math.Max(0, PaidIDs.Count - MaxSavedGrantedCouponIds));
        PaidLetters.Add(coupon);
        PaidLetters.RemoveRange(0, Math.Max(0, PaidLetters.Count - MaxSavedGrantedCoupons));
        CouponItems.RemoveAll(item => item.CouponID == coupon.CouponId);
    }

    /// <summary>
    /// Copies coupons from a save that was replaced by this one, except those already granted in this save. Returns true if any were
    /// copied.
    /// </summary>
    public bool AddMissingCouponsFrom(CouponEntity? replacedSave)
    {
        if (replacedSave == null)
            return false;
        var claimedCoupons = replacedSave.CouponItems.Select(item => item.Coupon).OfType<Coupon>();
        var grantedCouponsWithLostRewards = replacedSave.PaidLetters ?? [];
        var missingCoupons = claimedCoupons.Concat(grantedCouponsWithLostRewards).Where(IsMissingInThisSave).ToList();
        RemoveEntriesWithoutContents(missingCoupons);
        CouponItems.AddRange(missingCoupons.Select(coupon => new SavedCoupon { CouponID = coupon.CouponId, Coupon = coupon }));
        return missingCoupons.Count > 0;

        bool IsMissingInThisSave(Coupon coupon)
        {
            var isClaimed = CouponItems.Exists(item => item is { Coupon: not null } && item.CouponID == coupon.CouponId);
            var isGranted = PaidIDs.Contains(coupon.CouponId);
            return !isClaimed && !isGranted;
        }
    }

    // Removes coupons that this save lists without contents, because they were claimed only on the other device. The copied coupons replace
    // them.
    private void RemoveEntriesWithoutContents(List<Coupon> coupons) =>
        CouponItems.RemoveAll(item => coupons.Exists(coupon => coupon.CouponId == item.CouponID) && item.Coupon == null);
}

public class SavedCoupon
{
    public string CouponID = "";
    public bool IsOpened;

    /// <summary>The full coupon, from the click that claims it until it is granted.</summary>
    public Coupon? Coupon;
}
