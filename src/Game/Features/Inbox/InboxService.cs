namespace RibbonRoom;

/// <summary>The player's post: fetches her coupons, keeps those with a gift as mails, and pays what she claims.</summary>
public static class InboxService
{
    private static readonly List<InboxMail> Mails = [];

    private static CouponHandler? _couponHandler;
    private static BoardEntity _boardEntity = null!;

    private static List<CouponItem> SavedCoupons => _boardEntity.CouponEntity!.CouponItems;

    private static List<string> GrantedCouponIds => _boardEntity.CouponEntity!.PaidIDs;

    public static IReadOnlyList<InboxMail> GetMails() => Mails;

    public static int GetMailCount() => Mails.Count;

    /// <summary>A claim that the last run did not live to end has its mail at once, whatever the backend says.</summary>
    public static void Initialize(BoardEntity boardEntity)
    {
        _boardEntity = boardEntity;
        _boardEntity.CouponEntity ??= new();
        _couponHandler = new(MasterController.GetDeviceUniqueIdentifier(), new CouponRestClient());
        Mails.Clear();
        Mails.AddRange(SavedCoupons.Where(item => item.Coupon != null).Select(item => new InboxMail(item.Coupon!)));
        NotifyOfMailCount();
    }

    /// <summary>The backend has something for the player. Letters are also posted while the game runs, so the list is fetched each time.</summary>
    public static async Task FetchNewMails()
    {
        if (_couponHandler is not { } handler || !await handler.TryFetchCoupons() || handler != _couponHandler)
            return;
        Mails.AddRange(
            handler
                .GetRewardCoupons()
                .Where(coupon =>
                    FindMail(coupon.CouponId) == null
                    && !GrantedCouponIds.Contains(coupon.CouponId)
                    && HasOnlyKnownItems(coupon)
                    && coupon.GetValidEntries().Count > 0
                )
                .Select(coupon => new InboxMail(coupon))
        );
        SavedCoupons.RemoveAll(item => FindMail(item.CouponID) == null);
        NotifyOfMailCount();
        SkipTutorials(handler);
    }

    public static CouponItem? FindSavedCoupon(CouponModel coupon) => SavedCoupons.Find(item => item.CouponID == coupon.CouponId);

    public static void MarkMailOpened(CouponModel coupon)
    {
        GetOrAddSavedCoupon(coupon).IsOpened = true;
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Pays the coupon once the backend has taken the report. Until it is paid the record holds all of it, and a backend answers a second
    /// report like the first: so whenever the game dies, the gift is there once.
    /// </summary>
    public static async Task<GrantedRewards?> ClaimCouponReward(CouponModel coupon)
    {
        var claim = GetOrAddSavedCoupon(coupon);
        var isRepeated = claim.Coupon != null;
        claim.Coupon = coupon;
        if (_couponHandler is not { } handler || !MasterController.Instance.SaveToDiskNow())
        {
            // Nothing was reported.
            if (!isRepeated)
                claim.Coupon = null;
            return null;
        }
        if (!await ReportCouponUsed(handler, coupon))
            return null;
        _boardEntity.CouponEntity!.MarkCouponPaid(coupon);
        Mails.RemoveAll(mail => mail.Coupon.CouponId == coupon.CouponId);
        var payment = coupon.GrantReward($"inbox_{coupon.CouponId}");
        MasterController.Instance.SaveToDiskNow();
        return payment;
    }

    public static void NotifyOfMailCount() => EventBusRaiser.RaiseCouponCountChanged(Mails.Count);

    /// <summary>The backend has deleted the account, and with it all that it held for the player.</summary>
    public static void DeleteAllMails()
    {
        if (_couponHandler == null)
            return;
        Mails.Clear();
        SavedCoupons.Clear();
        EventBusRaiser.SaveBoard();
        NotifyOfMailCount();
    }

    /// <summary>One with a gift that only a later version knows waits for it: the backend lists it again.</summary>
    private static bool HasOnlyKnownItems(CouponModel coupon) =>
        !coupon
            .GetUncheckedEntries()
            .Any(part => part is { Kind: GameRewardType.Item, Amount: > 0 } && part.ConvertForBoard().FindError() != null);

    private static InboxMail? FindMail(string id) => Mails.Find(mail => mail.Coupon.CouponId == id);

    private static CouponItem GetOrAddSavedCoupon(CouponModel coupon)
    {
        if (FindSavedCoupon(coupon) is { } known)
            return known;
        var item = new CouponItem { CouponID = coupon.CouponId };
        SavedCoupons.Add(item);
        return item;
    }

    private static Task<bool> ReportCouponUsed(CouponHandler handler, CouponModel coupon)
    {
        LogManager.Log($"Coupon used! {coupon}");
        return handler.TryReportUsedCoupon(coupon);
    }

    // One that also brings a gift counts as used when that is claimed.
    private static void SkipTutorials(CouponHandler handler)
    {
        var lessons = TutorialController.Instance;
        foreach (var coupon in handler.GetTutorialCoupons())
        {
            var steps = coupon
                .TutorialSteps.Select(step => (TutorialStepId)step.Index)
                .Where(step => step != 0 && Enum.IsDefined(step))
                .ToList();
            // Lessons that only a later version knows wait for it.
            if (steps.Count == 0)
                continue;
            foreach (var step in steps)
            {
                if (lessons.ActiveTutorialStepId == step)
                    lessons.CompleteActiveStep();
                _boardEntity.CompleteTutorialStep(step);
            }
            if (!coupon.ContainsReward())
                ReportCouponUsed(handler, coupon).FireAndForget();
        }
    }
}
