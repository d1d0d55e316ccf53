namespace RibbonRoom;

/// <summary>The player's post: fetches her coupons, keeps those with a gift as mails, and pays what she claims.</summary>
public static class CouponClientService
{
    private static readonly List<CouponClientModel> Mails = [];

    private static CouponHandler? _couponHandler;
    private static BoardEntity _boardEntity = null!;

    private static List<CouponItem> Saved => _boardEntity.CouponEntity!.CouponItems;

    private static List<string> Paid => _boardEntity.CouponEntity!.PaidIDs;

    public static IReadOnlyList<CouponClientModel> GetCouponClientModelList() => Mails;

    public static int GetActiveCouponCount() => Mails.Count;

    /// <summary>A claim that the last run did not live to end has its mail at once, whatever the backend says.</summary>
    public static void Init(BoardEntity boardEntity)
    {
        _boardEntity = boardEntity;
        _boardEntity.CouponEntity ??= new();
        _couponHandler = new(MasterController.GetDeviceUniqueIdentifier(), new CouponRestClient());
        Mails.Clear();
        Mails.AddRange(Saved.Where(item => item.Coupon != null).Select(item => new CouponClientModel(item.Coupon!)));
        InformCouponCount();
    }

    /// <summary>The backend has something for the player. Letters are also posted while the game runs, so the list is fetched each time.</summary>
    public static async Task OnLeaderboardResponseFinalized()
    {
        if (_couponHandler is not { } handler || !await handler.GetCouponDetails() || handler != _couponHandler)
            return;
        Mails.AddRange(
            handler
                .GetRewardCoupons()
                .Where(coupon =>
                    Find(coupon.CouponId) == null && !Paid.Contains(coupon.CouponId) && IsKnown(coupon) && coupon.Read().Count > 0
                )
                .Select(coupon => new CouponClientModel(coupon))
        );
        Saved.RemoveAll(item => Find(item.CouponID) == null);
        InformCouponCount();
        SkipTutorials(handler);
    }

    public static CouponItem? FindSaved(CouponModel coupon) => Saved.Find(item => item.CouponID == coupon.CouponId);

    public static void SetMailOpened(CouponModel coupon)
    {
        Save(coupon).IsOpened = true;
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Pays the coupon once the backend has taken the report. Until it is paid the record holds all of it, and a backend answers a second
    /// report like the first: so whenever the game dies, the gift is there once.
    /// </summary>
    public static async Task<GrantedRewards?> ClaimCouponReward(CouponModel coupon)
    {
        var claim = Save(coupon);
        var isRepeated = claim.Coupon != null;
        claim.Coupon = coupon;
        if (_couponHandler is not { } handler || !MasterController.Instance.FinishSaving())
        {
            // Nothing was reported.
            if (!isRepeated)
                claim.Coupon = null;
            return null;
        }
        if (!await UseCoupon(handler, coupon))
            return null;
        _boardEntity.CouponEntity!.NotePaid(coupon);
        Mails.RemoveAll(mail => mail.Coupon.CouponId == coupon.CouponId);
        var payment = coupon.Pay($"inbox_{coupon.CouponId}");
        MasterController.Instance.FinishSaving();
        return payment;
    }

    public static void InformCouponCount() => EventBusRaiser.InformCouponCount(Mails.Count);

    /// <summary>The backend has deleted the account, and with it all that it held for the player.</summary>
    public static void Forget()
    {
        if (_couponHandler == null)
            return;
        Mails.Clear();
        Saved.Clear();
        EventBusRaiser.SaveBoard();
        InformCouponCount();
    }

    /// <summary>One with a gift that only a later version knows waits for it: the backend lists it again.</summary>
    private static bool IsKnown(CouponModel coupon) =>
        !coupon.Parts().Any(part => part is { Kind: GameRewardType.Item, Amount: > 0 } && part.On().FindFault() != null);

    private static CouponClientModel? Find(string id) => Mails.Find(mail => mail.Coupon.CouponId == id);

    private static CouponItem Save(CouponModel coupon)
    {
        if (FindSaved(coupon) is { } known)
            return known;
        var item = new CouponItem { CouponID = coupon.CouponId };
        Saved.Add(item);
        return item;
    }

    private static Task<bool> UseCoupon(CouponHandler handler, CouponModel coupon)
    {
        LogManager.Log($"Coupon used! {coupon}");
        return handler.UseCoupon(coupon);
    }

    // One that also brings a gift counts as used when that is claimed.
    private static void SkipTutorials(CouponHandler handler)
    {
        var lessons = TutorialController.Instance;
        foreach (var coupon in handler.GetTutorialCoupons())
        {
            var steps = coupon
                .TutorialSteps.Select(step => (TutorialIndex)step.Index)
                .Where(step => step != 0 && Enum.IsDefined(step))
                .ToList();
            // Lessons that only a later version knows wait for it.
            if (steps.Count == 0)
                continue;
            foreach (var step in steps)
            {
                if (lessons.ActiveIndex == step)
                    lessons.CompleteOpenStep();
                _boardEntity.AddToCompletedTutorials(step);
            }
            if (!coupon.ContainsReward())
                UseCoupon(handler, coupon).Forget();
        }
    }
}
