namespace Tests.MetaTests;

public sealed class MakeoverRuleTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    private static ShopNoAdsPackage NoAdsPackage => new() { ID = 9, PriceCent = 7 };

    public void Dispose() => _bench.Dispose();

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
    public void ANicknameNeedsAValidLengthAllowedCharactersAndDecentWords(string name, string? errorKey) =>
        Assert.Equal(errorKey, Nickname.FindErrorKey(name));

    /// <summary>The first option is always offered.</summary>
    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 0, 2)]
    [InlineData(1, 1, 3)]
    public void TheSecondAndThirdOptionAreOfferedOnlyIfTheyHaveSkins(int secondOptionSkins, int thirdOptionSkins, int options)
    {
        var task = new MetaTaskItemData { HasOptions = true };
        task.SecondOptionSkins.AddRange(Enumerable.Repeat("a", secondOptionSkins));
        task.ThirdOptionSkins.AddRange(Enumerable.Repeat("b", thirdOptionSkins));
        Assert.Equal(options, task.OptionCount);
    }

    [Fact]
    public void EachCharacterHasANameAndMostHaveAStoryOfTheirOwn()
    {
        var characters = MakeoverContent.Load().CreateMetaData(MetaTaskPlan.Load()).Characters;
        Assert.All(characters, character =>
            Assert.DoesNotContain("key_", character.GetCharacterName() + character.GetStoryTitle() + character.GetStoryText())
        );
        Assert.True(characters.DistinctBy(character => character.GetStoryText()).Count() > characters.Count / 2);
    }

    [Fact]
    public void TryingAnOptionRemovesOnlyTheSkinsOfTheOtherOptions()
    {
        var character = new MetaCharacterData { DefaultSkins = ["face", "pyjamas"] };
        var task = new MetaTaskItemData
        {
            SkinsRemovedByAnyOption = ["pyjamas"],
            FirstOptionSkins = ["gown", "gloves"],
            SecondOptionSkins = ["tutu", "gloves"],
        };
        Assert.Equal(["face", "gloves", "tutu"], new Outfit(["gown", "gloves"], []).WithOption(task, 1).GetSkinsOf(character));
    }

    [Fact]
    public void APaletteChangesOnlyTheColoursOfItsOwnParts()
    {
        byte[] Portrait(string skins) => new CharacterPicture(skins.Split(' '), "smile").GetPortrait(60).ToPng();
        var plain = Portrait("plain bob tutu");
        Assert.Equal(
            3,
            new[] { plain, Portrait("plain bob tutu hair=candy"), Portrait("plain bob tutu hair=teal") }
                .Select(Convert.ToHexString)
                .Distinct()
                .Count()
        );
        Assert.Equal(plain, Portrait("plain bob tutu"));

        // The bow has the same colours as the shoes, and must keep them.
        Assert.Equal(Portrait("plain bob accessory--bow"), Portrait("plain bob accessory--bow shoes=teal"));
    }

    [Fact]
    public void ThePlayerEarnsCoinsForTheNextStepOfTheFirstMakeoverAfterAFewCustomers()
    {
        var balance = new BalanceValues();
        var prices = new Queue<int>(
            balance.BalanceMetaTaskConfig.MainMetaTaskData.MetaTasks.Where(task => task.Level == 1).Select(task => task.CoinAmount)
        );
        var (coins, completedTasks, tasksBetweenSteps) = (0, 0, new List<int>());
        foreach (var task in balance.BalanceBoardTaskConfig.BoardTaskData.TaskList.TakeWhile(_ => prices.Count > 0))
        {
            (coins, completedTasks) = (coins + task.CoinReward, completedTasks + 1);
            if (coins < prices.Peek())
                continue;
            coins -= prices.Dequeue();
            tasksBetweenSteps.Add(completedTasks);
            completedTasks = 0;
        }
        Assert.Equal(3, tasksBetweenSteps[0]);
        Assert.All(tasksBetweenSteps, count => Assert.InRange(count, 2, 4));
    }

    [Fact]
    public void MakeoversGetMoreExpensiveWithEachCharacterUpToALimit()
    {
        var plan = MetaTaskPlan.Load();
        (plan.SecondPrice, plan.MorePriceACharacter, plan.HighestPrice) = (1000, 400, 1500);
        // The second character costs 1000, and the next ones 1400, then 1500 instead of 1800, and so on.
        var prices = plan.CreateTaskConfig().MainMetaTaskData.MetaTasks.ToLookup(task => task.Level, task => task.CoinAmount);
        Assert.Equal([1.4, 1.5, 1.5], new[] { 3, 4, 5 }.Select(level => Math.Round(prices[level].Sum() / (double)prices[2].Sum(), 2)));
    }

    /// <summary>From the fourth character on, a booster is added. The boosters take turns.</summary>
    [Theory]
    [InlineData(1, 8, null)]
    [InlineData(3, 8, null)]
    [InlineData(4, 5, 1)]
    [InlineData(5, 5, 2)]
    [InlineData(8, 5, 1)]
    public void TheLastTaskOfAMakeoverGivesEnergyAndGemsAndLaterABooster(int character, int gems, int? booster)
    {
        var rewards = MetaTaskPlan.Load().CreateTaskConfig().MetaCharacterRewardList;
        var last = rewards.Single(reward => reward.CharacterLevel == character && reward.TaskNo == 10).MetaCharacterReward!;
        Assert.Equal(
            $"{(int)CollectableType.Energy} x25, {(int)CollectableType.Gem} x{gems}" + (booster == null ? "" : $", {booster} x1"),
            string.Join(", ", last.GetValidEntries().Select(reward => $"{reward.Id} x{reward.Amount}"))
        );
    }

    [Fact]
    public void BuyingAnOfferInOneSizeEndsItInEverySize()
    {
        var (offer, larger) = CreateOfferInTwoSizes();
        CheckPurchase(offer, spentCents: 100);
        CheckPurchase(larger, spentCents: 200);

        void CheckPurchase(ShopBasePackage bought, int spentCents)
        {
            var meta = new MetaEntity(null);
            meta.AddPurchase(bought);
            Assert.Equal((true, true), (meta.IsSpecialOfferBlocked(offer), meta.IsSpecialOfferBlocked(larger)));
            Assert.Equal((true, false), (meta.HasAnyPurchase(), meta.HasPurchasedPackage(NoAdsPackage)));
            Assert.Equal(spentCents, meta.GetTotalSpentCents());
        }
    }

    [Fact]
    public void BuyingABundleEndsTheOfferThatItContainsInEverySize()
    {
        var (offer, larger) = CreateOfferInTwoSizes();
        var bundle = CreateOffer(3, priceCent: 300);
        bundle.ExtraPackage = offer;
        var meta = new MetaEntity(null);
        meta.AddPurchase(bundle);
        Assert.Equal((true, true), (meta.IsSpecialOfferBlocked(offer), meta.IsSpecialOfferBlocked(larger)));
        Assert.Equal((true, false), (meta.HasAnyPurchase(), meta.HasPurchasedPackage(NoAdsPackage)));
        Assert.Equal(300 + 100, meta.GetTotalSpentCents());
    }

    [Fact]
    public void BuyingAnotherOfferCountsItsExtraPackageAndEndsNoOtherOffer()
    {
        var (offer, larger) = CreateOfferInTwoSizes();
        var other = CreateOffer(4, priceCent: 400);
        other.ExtraPackage = NoAdsPackage;
        var meta = new MetaEntity(null);

        meta.AddPurchase(other);
        Assert.Equal((false, false), (meta.IsSpecialOfferBlocked(offer), meta.IsSpecialOfferBlocked(larger)));
        Assert.Equal((true, true), (meta.HasAnyPurchase(), meta.HasPurchasedPackage(NoAdsPackage)));
        Assert.Equal(400 + 7, meta.GetTotalSpentCents());
    }

    private static (ShopGemPackage Offer, ShopGemPackage Larger) CreateOfferInTwoSizes()
    {
        var (offer, larger) = (CreateOffer(1, priceCent: 100), CreateOffer(2, priceCent: 200));
        (offer.PurchaserPackage, larger.RootPackage) = (larger, offer);
        return (offer, larger);
    }

    private static ShopGemPackage CreateOffer(int id, int priceCent) =>
        new()
        {
            ID = id,
            PriceCent = priceCent,
            OfferStart = DateUtils.GetCurrentUnixMilliseconds() - 1000,
            OfferDuration = 100_000,
        };

    /// <summary>The offer 1 has the larger sizes 11 and 12, runs for 10 hours, and comes again after 15. Its second run began 5 hours ago.</summary>
    [Theory]
    [InlineData(11, 2, true)]
    [InlineData(1, 2, true)]
    [InlineData(99, 2, false)]
    [InlineData(11, 20, false)]
    public void AnOfferInSeveralSizesCanBeBoughtOnceInEachOfItsRuns(int bought, int hoursAgo, bool isOver)
    {
        const long Hour = 3_600_000;
        var now = DateUtils.GetCurrentUnixMilliseconds();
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
    public void HiddenExperienceIsLeftOutOfTheDisplayedRewards()
    {
        var reward = new GameMainReward
        {
            Collectables =
            [
                new()
                {
                    Id = (int)CollectableType.XP,
                    Quantity = 30,
                    Sorting = 1,
                },
                new()
                {
                    Id = (int)CollectableType.Coin,
                    Quantity = 50,
                    Sorting = 3,
                },
            ],
            Items =
            [
                new()
                {
                    SetIDLevel = $"{ItemSetIDs.MakeUp}_1",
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
        Assert.Equal([ItemSetIDs.MakeUp, (int)CollectableType.Coin], MakeoverRewards.GetDisplayedRewards(1, 7).Select(entry => entry.Id));
    }
}
