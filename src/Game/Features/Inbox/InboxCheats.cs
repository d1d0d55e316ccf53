/*
 * Puts a made-up coupon on the local backend so that it reaches the player as a fetched mail.
 * PostLetter turns the typed arguments into a coupon, and DeliverMail stores it between two
 * sign-ins.
 */
namespace RibbonRoom;

internal static class InboxCheats
{
    [Cheat(
        "Sends mail to the player; Items such as 11_2,12_1, Boosters such as 1,3, Lessons: tutorial steps such as 29 that count as completed"
    )]
    public static void PostLetter(
        string title = "",
        string text = "",
        int energy = 0,
        int gem = 5,
        int coin = 0,
        string items = "",
        string boosters = "",
        string lessons = ""
    )
    {
        // Only the local backend has a coupon list that can be added to from here, so the cheat
        // stops before it builds anything.
        if (BackendClient.CurrentBackend is not LocalBackend localBackend)
            throw new CheatRefusedException("Mail comes from a real server, so none can be sent here");
        var now = DateUtils.GetCurrentUnixMilliseconds();
        // Title and text become a description if at least one is given. With the default arguments
        // the mail has no description and holds 5 gems as its sole reward.
        var mail = new CouponDTO
        {
            coupon_id = $"cheat-{Guid.NewGuid():N}",
            custom_description = title + text == "" ? null : new() { header = title, text = text },
            currencies =
            [
                .. CreateCurrencyRewards(CollectableType.Energy, energy),
                .. CreateCurrencyRewards(CollectableType.Gem, gem),
                .. CreateCurrencyRewards(CollectableType.Coin, coin),
            ],
            items = [.. SplitIntoWords(items).Select(ItemKeyConverter.ParseItemInfo).Select(CreateItemReward)],
            boosters = [.. ParseNumbers(boosters).Select(id => new CouponBoosterDTO { id = id, quantity = 1 })],
            tutorial_steps = [.. ParseNumbers(lessons).Select(index => new TutorialStepSkippedByCouponDTO { index = index })],
            created_at = now,
            updated_at = now,
            is_active = true,
        };
        // Not awaited, so the cheat returns before the mail has arrived.
        DeliverMail(localBackend, mail).FireAndForget();
    }

    /// <summary>
    /// Adds a coupon to the local server and fetches it as mail. This takes two sign-ins: the first creates the player's account, to which
    /// the coupon is added, and the second fetches the mail.
    /// </summary>
    private static async Task DeliverMail(LocalBackend localBackend, CouponDTO mail)
    {
        var leaderboard = GameRoot.Instance.BackendAccountController;
        await leaderboard.SignInAndRefreshLeaderboards();
        // The id is read only now, because the account it belongs to may not exist before the
        // first sign-in.
        localBackend.AddCoupon(leaderboard.LeaderboardEntity.corvane_id, mail);
        await leaderboard.SignInAndRefreshLeaderboards();
    }

    /// <summary>
    /// Zero or a negative quantity adds no entry, so currencies that were left out don't appear in
    /// the mail.
    /// </summary>
    private static IEnumerable<CouponCurrencyDTO> CreateCurrencyRewards(CollectableType currencyType, int quantity) =>
        quantity > 0 ? [new() { id = (int)currencyType, quantity = quantity }] : [];

    private static CouponItemDTO CreateItemReward(ItemInfo item) =>
        new()
        {
            set_id = item.SetID,
            level = item.Level,
            quantity = 1,
        };

    /// <summary>
    /// Commas and spaces both separate, and empty parts are dropped: "11_2, 12_1" gives two words,
    /// and an empty text gives none.
    /// </summary>
    private static string[] SplitIntoWords(string text) => text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// A word that is not a whole number throws while PostLetter fills the lists, thus before
    /// anything is delivered.
    /// </summary>
    private static IEnumerable<int> ParseNumbers(string text) => SplitIntoWords(text).Select(int.Parse);
}
