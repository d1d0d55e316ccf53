/*
 * Checks the rules behind the makeovers directly on data and calculations, without playing through
 * screens: nicknames, outfits, portraits, prices, rewards and special offers. Most cases build
 * small records by hand or load the task plan, then compare one computed result. A headless engine
 * is held for the length of a test, since some rules read the active balance, the texts or the
 * pictures.
 */
namespace Tests.MetaTests;

public sealed class RulesTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each case has its own
    /// engine, and Dispose ends it.
    /// </summary>
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    /// <summary>
    /// Null means that the name is good. Two letters pass, one or 21 don't. A rude word is found
    /// across capitals and dots, yet "Cassandra" passes. Dots and the like may not stand at either
    /// end or side by side. The final "\n" is a case of its own because a .NET pattern ending in $
    /// would let it through.
    /// </summary>
    [Theory]
    [InlineData("Jo", null)]
    [InlineData("Jo_Doe-1.x", null)]
    [InlineData("Cassandra", null)]
    [InlineData("J", "key_invalid_nickname")]
    [InlineData("abcdefghijklmnopqrstu", "key_invalid_nickname")]
    [InlineData("big.Bastard", "key_invalid_nickname")]
    [InlineData("Bas.tard", "key_invalid_nickname")]
    [InlineData("_JoDoe", "key_unsupported_chars")]
    [InlineData("JoDoe.", "key_unsupported_chars")]
    [InlineData("Jo..Doe", "key_unsupported_chars")]
    [InlineData("Jo Doe", "key_unsupported_chars")]
    [InlineData("Zoë", "key_unsupported_chars")]
    [InlineData("Jo\n", "key_unsupported_chars")]
    public void Nicknames(string name, string? fault) => Assert.Equal(fault, Nickname.FindErrorKey(name));

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 0, 2)]
    [InlineData(1, 1, 3)]
    public void ATaskOffersAsManyLooksAsItHas(int second, int third, int looks)
    {
        // The first look counts even with empty lists, and each filled list adds one: one second
        // skin and one third skin make three looks.
        var task = new MetaTaskItemData { HasOptions = true };
        task.SecondOptionSkins.AddRange(Enumerable.Repeat("a", second));
        task.ThirdOptionSkins.AddRange(Enumerable.Repeat("b", third));
        Assert.Equal(looks, task.OptionCount);
    }

    [Fact]
    public void EveryFriendHasANameAndAStoryOfHerOwnOrOfHerOccasion()
    {
        var friends = MakeoverContent.Load().CreateMetaData(MetaTaskPlan.Load()).Characters;
        // A text still containing "key_" would be a key without a translation. Joining the three
        // texts checks them at once.
        Assert.All(friends, friend => Assert.DoesNotContain("key_", friend.GetName() + friend.GetStoryTitle() + friend.GetStoryText()));
        // Stories may be shared by friends with the same occasion, so more than half must differ,
        // not all.
        Assert.True(friends.DistinctBy(friend => friend.GetStoryText()).Count() > friends.Count / 2);
    }

    [Fact]
    public void TryingAnOptionKeepsWhatItSharesWithTheOthers()
    {
        var character = new MetaCharacterData { DefaultSkins = ["face", "pyjamas"] };
        var task = new MetaTaskItemData
        {
            SkinsRemovedByAnyOption = ["pyjamas"],
            FirstOptionSkins = ["gown", "gloves"],
            SecondOptionSkins = ["tutu", "gloves"],
        };
        // Option 1 is the second one, counted from zero. Gown belongs to the first option alone
        // and goes, gloves belong to both and stay, tutu is added, and pyjamas are removed from
        // the defaults by any option.
        Assert.Equal(["face", "gloves", "tutu"], new Outfit(["gown", "gloves"], []).WithOption(task, 1).GetSkinsOf(character));
    }

    [Fact]
    public void ADyeRepaintsOnlyItsOwnParts()
    {
        byte[] Portrait(string skins) => new CharacterPicture(skins.Split(' '), "smile").GetPortrait(60).ToPng();
        var plain = Portrait("plain bob tutu");
        // Byte arrays are compared by reference in Distinct, so they are turned into hex strings
        // to compare their contents.
        Assert.Equal(
            3,
            new[] { plain, Portrait("plain bob tutu hair=candy"), Portrait("plain bob tutu hair=teal") }
                .Select(Convert.ToHexString)
                .Distinct()
                .Count()
        );
        // Drawn once more after the dyed ones: a dye that had changed shared picture data would
        // show here.
        Assert.Equal(plain, Portrait("plain bob tutu"));

        // The bow is drawn in the very colours that the shoes are.
        Assert.Equal(Portrait("plain bob accessory--bow"), Portrait("plain bob accessory--bow shoes=teal"));
    }

    [Fact]
    public void TheFirstMakeoverKeepsPaceWithTheBoard()
    {
        var balance = new BalanceValues();
        // The prices of the first friend's tasks in order, taken from the front as the simulated
        // player buys them.
        var prices = new Queue<int>(
            balance.BalanceMetaTaskConfig.MainMetaTaskData.MetaTasks.Where(task => task.Level == 1).Select(task => task.CoinAmount)
        );
        var (coins, since, gaps) = (0, 0, new List<int>());
        // Each board task pays its coins, and the next makeover task is bought as soon as the
        // coins suffice, one at most per board task. What is left over carries on. TakeWhile is
        // evaluated before each step, so the loop ends with the last price and Peek doesn't meet
        // an empty queue.
        foreach (var task in balance.BalanceBoardTaskConfig.BoardTaskData.TaskList.TakeWhile(_ => prices.Count > 0))
        {
            (coins, since) = (coins + task.CoinReward, since + 1);
            if (coins < prices.Peek())
                continue;
            coins -= prices.Dequeue();
            // The number of board tasks played since the last purchase, this one included.
            gaps.Add(since);
            since = 0;
        }
        Assert.Equal(3, gaps[0]);
        Assert.All(gaps, gap => Assert.InRange(gap, 2, 4));
    }

    [Fact]
    public void MakeoversGetDearerFromFriendToFriendUpToALimit()
    {
        var plan = MetaTaskPlan.Load();
        (plan.SecondPrice, plan.MorePriceACharacter, plan.HighestPrice) = (1000, 400, 1500);
        var prices = plan.CreateTaskConfig().MainMetaTaskData.MetaTasks.ToLookup(task => task.Level, task => task.CoinAmount);
        // With 1000 for friend 2 and 400 more for each later one, friend 3 costs 1400, a ratio of
        // 1.4. Friend 4 would cost 1800 but is held at 1500, as is friend 5. The cast keeps the
        // division from dropping the fraction.
        Assert.Equal([1.4, 1.5, 1.5], new[] { 3, 4, 5 }.Select(level => Math.Round(prices[level].Sum() / (double)prices[2].Sum(), 2)));
    }

    /// <summary>The friends take the boosters in turn.</summary>
    [Theory]
    [InlineData(1, 8, null)]
    [InlineData(3, 8, null)]
    [InlineData(4, 5, 1)]
    [InlineData(5, 5, 2)]
    [InlineData(8, 5, 1)]
    public void TheLastTaskOfAMakeoverPaysGemsAndLaterABooster(int friend, int gems, int? booster)
    {
        var rewards = MetaTaskPlan.Load().CreateTaskConfig().MetaCharacterRewardList;
        // Single also fails if the plan holds no reward for this friend's tenth task, or more than
        // one.
        var last = rewards.Single(reward => reward.CharacterLevel == friend && reward.TaskNo == 10).MetaCharacterReward!;
        Assert.Equal(
            $"61 x25, 62 x{gems}" + (booster == null ? "" : $", {booster} x1"),
            string.Join(", ", last.GetValidEntries().Select(prize => $"{prize.Id} x{prize.Amount}"))
        );
    }

    /// <summary>Neither what was bought in it nor the next larger one of the same offer is offered again.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4, false)]
    public void APurchaseBringsWhatBelongsToItAndEndsItsOffer(int bought, bool isOver = true)
    {
        var now = DateUtils.GetCurrentMilliseconds();
        ShopGemPackage Offer(int id) =>
            new()
            {
                ID = id,
                PriceCent = 100 * id,
                OfferStart = now - 1000,
                OfferDuration = 100_000,
            };
        // Root leads to larger, bundle contains root, and other stands apart, so buying any of the
        // first three ends the offer and buying other doesn't.
        var (root, larger, other) = (Offer(1), Offer(2), Offer(4));
        (root.PurchaserPackage, larger.RootPackage) = (larger, root);
        other.ExtraPackage = new ShopNoAdsPackage { ID = 9, PriceCent = 7 };
        var bundle = Offer(3);
        bundle.ExtraPackage = root;
        var meta = new MetaEntity(null);
        meta.AddPurchase(new ShopBasePackage[] { root, larger, bundle, other }.Single(each => each.ID == bought));
        Assert.Equal((isOver, isOver), (meta.IsSpecialOfferBlocked(root), meta.IsSpecialOfferBlocked(larger)));
        Assert.Equal((bought == 4, true), (meta.HasPurchased(other.ExtraPackage), meta.HasAnyPurchase()));
        // The price of an extra package is added to its carrier: bundle is 300 + 100 = 400, and
        // other is 400 + 7 = 407.
        Assert.Equal(
            bought switch
            {
                3 => 400,
                4 => 407,
                _ => 100 * bought,
            },
            meta.GetTotalSpentCents()
        );
    }

    /// <summary>Of an offer in several sizes one is sold each time that it comes round.</summary>
    [Theory]
    [InlineData(11, 2, true)]
    [InlineData(1, 2, true)]
    [InlineData(99, 2, false)]
    [InlineData(11, 20, false)]
    public void AnOfferInSeveralSizesIsSoldOnceATurn(int bought, int hoursAgo, bool isOver)
    {
        const long Hour = 3_600_000;
        var now = DateUtils.GetCurrentMilliseconds();
        // A turn lasts 10 hours and a pause of 15 follows, so turns began 30 and 5 hours ago. A
        // purchase 2 hours ago falls in the running turn and blocks the offer, one 20 hours ago
        // doesn't. The offer itself and its sizes 11 and 12 count, an unrelated 99 doesn't.
        var offer = new ShopGemPackage
        {
            ID = 1,
            OfferStart = now - 30 * Hour,
            OfferDuration = 10 * Hour,
            OfferInterval = 15 * Hour,
            PurchaserTierPackages = [new ShopGemPackage { ID = 11 }, new ShopGemPackage { ID = 12 }],
        };
        var meta = new MetaEntity { PurchasedItemEntities = [new() { ID = bought, PurchaseTime = now - hoursAgo * Hour }] };
        Assert.Equal(isOver, meta.IsSpecialOfferBlocked(offer));
    }

    [Fact]
    public void ExperienceIsHiddenWithoutTouchingTheBalance()
    {
        var reward = new GameMainReward
        {
            Collectables =
            [
                new()
                {
                    Id = 64,
                    Quantity = 30,
                    Sorting = 1,
                },
                new()
                {
                    Id = 63,
                    Quantity = 50,
                    Sorting = 3,
                },
            ],
            Items =
            [
                new()
                {
                    SetIDLevel = "11_1",
                    Quantity = 1,
                    Sorting = 2,
                },
            ],
        };
        BalanceConfig.GetActiveBalanceValues().BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup = false;
        BalanceConfig.GetActiveBalanceValues().BalanceMetaTaskConfig.MetaCharacterRewardList =
        [
            new()
            {
                CharacterLevel = 1,
                TaskNo = 7,
                MetaCharacterReward = reward,
            },
        ];
        // Entry 64 is hidden by the switch above. The others follow their Sorting value across
        // both lists: the item "11_1" appears as 11 with 2, then 63 with 3.
        Assert.Equal([11, 63], MakeoverRewards.GetDisplayedRewards(1, 7).Select(prize => prize.Id));
    }
}
