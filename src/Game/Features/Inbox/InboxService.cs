namespace RibbonRoom;

/// <summary>Fetches the player's coupons, keeps those with rewards as mails, and grants the rewards when the player claims them.</summary>
public static class InboxService
{
    private static readonly PerGame<InboxState> GameState = new(static () => new());

    private static InboxState State => GameState.Value;

    private static List<InboxMail> Mails => State.Mails;

    private static List<SavedCoupon> SavedCoupons => State.PlayerSave.CouponEntity!.CouponItems;

    private static List<string> IdsOfCouponsWithGrantedRewards => State.PlayerSave.CouponEntity!.PaidIDs;

    public static IReadOnlyList<InboxMail> GetMails() => Mails;

    public static int GetMailCount() => Mails.Count;

    /// <summary>
    /// Restores the mails that the player was claiming when the last session ended. They are read from the save, without a request to the
    /// backend.
    /// </summary>
    public static void Initialize(PlayerSave playerSave)
    {
        State.PlayerSave = playerSave;
        State.PlayerSave.CouponEntity ??= new();
        State.CouponHandler = new(Installation.DeviceId, new CouponRestClient());
        Mails.Clear();
        Mails.AddRange(SavedCoupons.Where(item => item.Coupon != null).Select(item => new InboxMail(item.Coupon!)));
        RaiseMailCountChanged();
    }

    /// <summary>
    /// Fetches the player's coupons, and adds the new ones to the inbox. Called each time the backend reports that there are coupons,
    /// because they may also be added while the game is running.
    /// </summary>
    public static async Task FetchNewMails()
    {
        var handler = State.CouponHandler;
        if (handler == null)
            return;
        var isFetched = await handler.TryFetchCoupons();
        // If the game was restarted during the request, the response belongs to the old handler.
        if (!isFetched || handler != State.CouponHandler)
            return;
        var newCoupons = handler.GetCouponsWithRewards().FindAll(IsCouponNewAndClaimable);
        Mails.AddRange(newCoupons.Select(coupon => new InboxMail(coupon)));
        SavedCoupons.RemoveAll(IsObsolete);
        RaiseMailCountChanged();
        SkipTutorialsListedInCoupons(handler);
    }

    private static bool IsCouponNewAndClaimable(Coupon coupon)
    {
        var isKnown = FindMail(coupon.CouponId) != null || IdsOfCouponsWithGrantedRewards.Contains(coupon.CouponId);
        return !isKnown && DoAllCouponItemsExist(coupon) && coupon.GetValidRewards().Count > 0;
    }

    private static bool IsObsolete(SavedCoupon savedCoupon) => FindMail(savedCoupon.CouponID) == null;

    public static SavedCoupon? FindSavedCoupon(Coupon coupon) => SavedCoupons.Find(item => item.CouponID == coupon.CouponId);

    public static void MarkMailAsOpened(Coupon coupon)
    {
        GetOrAddSavedCoupon(coupon).IsOpened = true;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Reports the coupon as used, and grants its rewards when the backend has accepted the report. Until then, the coupon is kept in the
    /// save. The backend accepts repeated reports, so the player gets the rewards exactly once.
    /// </summary>
    public static async Task<GrantedRewards?> ClaimCouponReward(Coupon coupon)
    {
        var handler = State.CouponHandler;
        if (handler == null || !TrySaveClaimedCoupon(coupon))
            return null;
        var isReported = await ReportCouponUsed(handler, coupon);
        if (!isReported)
            return null;
        var grantedRewards = CurrentGame.ChangeSaveOrRestore(() =>
        {
            State.PlayerSave.CouponEntity!.MarkCouponGranted(coupon);
            return coupon.GrantReward($"inbox_{coupon.CouponId}");
        });
        Mails.RemoveAll(mail => mail.Coupon.CouponId == coupon.CouponId);
        Log.RunAndLogErrors(() => GameRoot.Instance.SaveStore.SaveToDiskNow());
        return grantedRewards;
    }

    private static bool TrySaveClaimedCoupon(Coupon coupon)
    {
        var savedCoupon = GetOrAddSavedCoupon(coupon);
        var isRepeatedClaim = savedCoupon.Coupon != null;
        savedCoupon.Coupon = coupon;
        var isSaved = GameRoot.Instance.SaveStore.SaveToDiskNow();
        // If saving has failed, the coupon is not reported as used, so it need not be restored at the next start.
        if (!isSaved && !isRepeatedClaim)
            savedCoupon.Coupon = null;
        return isSaved;
    }

    public static void RaiseMailCountChanged() => EventRaiser.RaiseCouponCountChanged(Mails.Count);

    /// <summary>Called when the backend has deleted the player's account with all its data.</summary>
    public static void DeleteAllMails()
    {
        if (State.CouponHandler == null)
            return;
        Mails.Clear();
        SavedCoupons.Clear();
        EventRaiser.RequestPlayerDataSave();
        RaiseMailCountChanged();
    }

    /// <summary>
    /// False if the coupon contains an item that this version of the game does not know. Such a coupon stays unused in the backend, so a
    /// later version of the game can show it.
    /// </summary>
    private static bool DoAllCouponItemsExist(Coupon coupon) =>
        !coupon
            .GetAllRewards()
            .Any(part => part is { Kind: RewardKind.Item, Amount: > 0 } && part.ReplaceUnavailableItemOrEnergy().FindError() != null);

    private static InboxMail? FindMail(string couponId) => Mails.Find(mail => mail.Coupon.CouponId == couponId);

    private static SavedCoupon GetOrAddSavedCoupon(Coupon coupon)
    {
        var item = FindSavedCoupon(coupon);
        if (item == null)
        {
            item = new() { CouponID = coupon.CouponId };
            SavedCoupons.Add(item);
        }
        return item;
    }

    private static Task<bool> ReportCouponUsed(CouponHandler handler, Coupon coupon)
    {
        LogManager.Log($"Coupon used! {coupon}");
        return handler.TryReportUsedCoupon(coupon);
    }

    // Completes the tutorial steps that coupons skip, and reports these coupons as used. A coupon that also contains rewards is not
    // reported until the player claims them.
    private static void SkipTutorialsListedInCoupons(CouponHandler handler)
    {
        foreach (var coupon in handler.GetCouponsThatSkipTutorials())
        {
            var steps = coupon.TutorialSteps.ConvertAll(step => (TutorialStepId)step.Index);
            steps.RemoveAll(step => step == 0 || !Enum.IsDefined(step));
            // The coupon may contain tutorial steps that only a later version knows. It stays unused until then.
            if (steps.Count == 0)
                continue;
            steps.ForEach(SkipTutorialStep);
            var hasNothingToClaim = !coupon.HasReward();
            if (hasNothingToClaim)
                ReportCouponUsed(handler, coupon).FireAndForget();
        }
    }

    private static void SkipTutorialStep(TutorialStepId step)
    {
        Tutorials.CloseStep(step);
        State.PlayerSave.CompleteTutorialStep(step);
    }

    private sealed class InboxState
    {
        public readonly List<InboxMail> Mails = [];
        public CouponHandler? CouponHandler;
        public PlayerSave PlayerSave = null!;
    }
}
