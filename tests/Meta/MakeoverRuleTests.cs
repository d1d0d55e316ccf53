/*
 * Checks the rules behind makeovers and the shop by calling the classes directly instead of
 * tapping through screens. The first tests cover nicknames, options, stories, outfits and
 * portraits. The next ones build the tasks from the plan or the balance values and check prices
 * and rewards. The purchase tests link small packages to each other, add one to a new MetaEntity
 * and ask which offers have ended and what was spent. Helpers create the packages, so that ids and
 * prices stay distinct.
 */
namespace Tests.MetaTests;

public sealed class MakeoverRuleTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of this class for each test case, so each case has its own game
    /// and disposes of it at the end.
    /// </summary>
    private readonly HeadlessGame _game = new();

    /// <summary>
    /// Each access creates a new package. The one that a test asks about is therefore not the
    /// object that was bought, and the two can match only by their values.
    /// </summary>
    private static ShopNoAdsPackage NoAdsPackage => new() { ID = 9, PriceCent = 7 };

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The result is null for a valid name. "Jo" has the smallest allowed length, and "Cassandra"
    /// shows that a rude word inside a harmless longer word is accepted.
    /// </summary>
    [Theory]
    [InlineData("Jo")]
    [InlineData("Jo_Doe-1.x")]
    [InlineData("Cassandra")]
    public void ANicknameCanContainLettersDigitsAndSingleSeparators(string name) => Assert.Null(NicknameValidator.FindErrorTextKey(name));

    /// <summary>
    /// 1 and 21 are the lengths just outside the range.
    /// </summary>
    [Theory]
    [InlineData("J")]
    [InlineData("abcdefghijklmnopqrstu")] // 21 characters
    public void ANicknameNeeds2To20Characters(string name) =>
        Assert.Equal("key_invalid_nickname", NicknameValidator.FindErrorTextKey(name));

    /// <summary>
    /// The first name hides the word behind a separator and a capital letter. The second splits it,
    /// so it is found only if the separators are ignored.
    /// </summary>
    [Theory]
    [InlineData("big.Bastard")]
    [InlineData("Bas.tard")]
    public void ANicknameMustNotContainASwearWord(string name) =>
        Assert.Equal("key_invalid_nickname", NicknameValidator.FindErrorTextKey(name));

    /// <summary>
    /// The cases are a separator at the start, at the end and doubled, a space, a letter outside
    /// ASCII and a line break at the end. The last one matters because $ in a .NET pattern also
    /// matches before a final line break.
    /// </summary>
    [Theory]
    [InlineData("_JoDoe")]
    [InlineData("JoDoe.")]
    [InlineData("Jo..Doe")]
    [InlineData("Jo Doe")]
    [InlineData("Zoë")]
    [InlineData("Jo\n")]
    public void ANicknameMustNotContainUnsupportedCharactersOrMisplacedSeparators(string name) =>
        Assert.Equal("key_unsupported_chars", NicknameValidator.FindErrorTextKey(name));

    /// <summary>The first option is always offered.</summary>
    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 0, 2)]
    [InlineData(1, 1, 3)]
    public void TheSecondAndThirdOptionAreOfferedOnlyIfTheyHaveSkins(int secondOptionSkins, int thirdOptionSkins, int offeredOptions)
    {
        // Repeat with a count of 0 adds nothing, so that option stays without skins. The case (1,
        // 0) therefore counts the first and the second option, which makes 2.
        var task = new MakeoverTaskVisuals { HasOptions = true };
        task.SecondOptionSkins.AddRange(Enumerable.Repeat("a", secondOptionSkins));
        task.ThirdOptionSkins.AddRange(Enumerable.Repeat("b", thirdOptionSkins));
        Assert.Equal(offeredOptions, task.OptionCount);
    }

    [Fact]
    public void EachCharacterHasANameAndAStory()
    {
        // A result that contains the start of a text key is taken as a sign that the text was not
        // found. The three texts are joined so that one check covers them.
        const string StartOfMissingText = "key_";
        Assert.All(LoadCharacters(), character =>
            Assert.DoesNotContain(StartOfMissingText, character.GetCharacterName() + character.GetStoryTitle() + character.GetStoryText())
        );
    }

    [Fact]
    public void MostCharactersHaveAStoryOfTheirOwn()
    {
        var characters = LoadCharacters();
        // The division rounds down, but the comparison still demands more than half: for 7
        // characters it needs more than 3 different stories, so at least 4, and for 8 at least 5.
        Assert.True(characters.DistinctBy(character => character.GetStoryText()).Count() > characters.Count / 2);
    }

    private static List<CharacterProfile> LoadCharacters() =>
        MakeoverDataBuilder.Load().CreateMakeoverData(MakeoverTaskPlan.Load()).Characters;

    [Fact]
    public void ChangingTheOptionRemovesTheSkinsOfTheOldOptionThatTheNewOneLacks()
    {
        var character = new CharacterVisuals { DefaultSkins = ["face", "pyjamas"] };
        var task = new MakeoverTaskVisuals
        {
            SkinsRemovedByAnyOption = ["pyjamas"],
            FirstOptionSkins = ["gown", "gloves"],
            SecondOptionSkins = ["tutu", "gloves"],
        };
        const int SecondOptionIndex = 1;
        // The outfit wears the first option. Changing to the second drops the gown, keeps the
        // gloves that both options have and adds the tutu. The pyjamas are among the character's
        // default skins, but any option of the task removes them, which leaves face, gloves and
        // tutu.
        var outfitWithFirstOption = new Outfit(["gown", "gloves"], []);
        var outfitWithSecondOption = outfitWithFirstOption.WithTaskOption(task, SecondOptionIndex);
        Assert.Equal(["face", "gloves", "tutu"], outfitWithSecondOption.GetSkinsForCharacter(character));
    }

    [Fact]
    public void APaletteForTheHairChangesThePortrait()
    {
        var plain = DrawPortrait("plain bob tutu");
        var candyHair = DrawPortrait("plain bob tutu hair=candy");
        var tealHair = DrawPortrait("plain bob tutu hair=teal");
        Assert.NotEqual(plain, candyHair);
        Assert.NotEqual(plain, tealHair);
        Assert.NotEqual(candyHair, tealHair);
        // The palettes must not affect later portraits.
        Assert.Equal(plain, DrawPortrait("plain bob tutu"));
    }

    /// <summary>
    /// The shoes appear only as a palette and not among the skins, so the palette has nothing to
    /// color. If it were applied by color instead of by part, it would reach the bow and the images
    /// would differ.
    /// </summary>
    [Fact]
    public void APaletteForTheShoesDoesNotChangeABowOfTheSameColor() =>
        Assert.Equal(DrawPortrait("plain bob accessory--bow"), DrawPortrait("plain bob accessory--bow shoes=teal"));

    /// <summary>
    /// Splits the text at spaces into skins, in which an entry such as "hair=teal" selects a
    /// palette. The tests compare the bytes of the PNG, so a single changed pixel makes two
    /// portraits different.
    /// </summary>
    private static byte[] DrawPortrait(string skins) => new CharacterAppearance(skins.Split(' '), "smile").GetPortrait(60).ToPng();

    /// <summary>
    /// The first count is checked exactly, while the test for all tasks allows a range.
    /// </summary>
    [Fact]
    public void TheCoinsOfThreeCustomersPayForTheFirstMakeoverTask() => Assert.Equal(3, CountCustomersBeforeEachTaskOfFirstMakeover()[0]);

    [Fact]
    public void TheCoinsOfTwoToFourCustomersPayForEachTaskOfTheFirstMakeover() =>
        Assert.All(CountCustomersBeforeEachTaskOfFirstMakeover(), count => Assert.InRange(count, 2, 4));

    /// <summary>
    /// Serves the customers in their configured order and notes how many are needed for each task.
    /// With prices of 100 and 100 and rewards of 40, the third customer brings 120 coins, so the
    /// first count is 3 and 20 coins remain. Two more bring 60 and then 100, so the second count is
    /// 2.
    /// </summary>
    private static List<int> CountCustomersBeforeEachTaskOfFirstMakeover()
    {
        var balance = new BalanceValues();
        var makeoverTasks = balance.MakeoverTasksConfig.MainMetaTaskData.MetaTasks.Where(task => task.Level == 1);
        var prices = new Queue<int>(makeoverTasks.Select(task => task.CoinAmount));
        var (coins, customers, counts) = (0, 0, new List<int>());
        // TakeWhile looks at the queue before each customer, so the loop ends once the last task
        // is paid and Peek never meets an empty queue.
        foreach (var customer in balance.BoardTasksConfig.BoardTaskData.TaskList.TakeWhile(_ => prices.Count > 0))
        {
            coins += customer.CoinReward;
            customers++;
            if (coins < prices.Peek())
                continue;
            // Coins above the price are kept for the next task. At most one task is paid per
            // customer.
            coins -= prices.Dequeue();
            counts.Add(customers);
            customers = 0;
        }
        return counts;
    }

    [Fact]
    public void FromTheSecondCharacterOnMakeoversGetMoreExpensiveUpToALimit()
    {
        const int SecondPrice = 1000,
            IncreasePerCharacter = 400,
            HighestPrice = 1500;
        var plan = MakeoverTaskPlan.Load();
        plan.SecondPrice = SecondPrice;
        plan.MorePriceACharacter = IncreasePerCharacter;
        plan.HighestPrice = HighestPrice;
        // With all shares at 1, each task costs the full price of its character, which keeps the
        // expected prices simple.
        plan.PriceShares = plan.PriceShares.ConvertAll(_ => 1f);
        var tasks = plan.CreateTasksConfig().MainMetaTaskData.MetaTasks;
        Assert.Equal(SecondPrice, GetTaskPrice(character: 2));
        Assert.Equal(SecondPrice + IncreasePerCharacter, GetTaskPrice(character: 3));
        // The fourth character would cost 1000 + 2 * 400 = 1800, which is cut to the limit of
        // 1500.
        Assert.Equal(HighestPrice, GetTaskPrice(character: 4));
        Assert.Equal(HighestPrice, GetTaskPrice(character: 5));

        // Single throws unless all tasks of the character have the same price, so this also checks
        // that the shares were applied evenly.
        int GetTaskPrice(int character) => tasks.Where(task => task.Level == character).Select(task => task.CoinAmount).Distinct().Single();
    }

    /// <summary>
    /// 1 and 3 are the first and the last makeover with this reward; the next test begins with the
    /// fourth.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void TheLastTaskOfTheFirstThreeMakeoversGivesEnergyAndGems(int character) =>
        Assert.Equal([(EnergyCurrencyId, 25), (GemCurrencyId, 8)], GetRewardsOfLastTask(character));

    /// <summary>The four kinds of boosters take turns.</summary>
    [Theory]
    [InlineData(4, BoosterType.Axe)]
    [InlineData(5, BoosterType.Wand)]
    [InlineData(8, BoosterType.Axe)]
    public void FromTheFourthMakeoverOnTheLastTaskGivesEnergyGemsAndABooster(int character, BoosterType booster) =>
        Assert.Equal([(EnergyCurrencyId, 25), (GemCurrencyId, 5), ((int)booster, 1)], GetRewardsOfLastTask(character));

    private const int EnergyCurrencyId = (int)CollectableType.Energy,
        GemCurrencyId = (int)CollectableType.Gem;

    /// <summary>
    /// Single throws if the last task has no reward entry or more than one. The callers compare
    /// whole sequences, so the order of the rewards counts too. Boosters are compared by their id
    /// like currencies, and makeover 8 gives the booster of makeover 4 again, because a full turn
    /// of four lies between them.
    /// </summary>
    private static IEnumerable<(int Id, int Amount)> GetRewardsOfLastTask(int characterLevel)
    {
        const int LastTask = 10;
        var rewards = MakeoverTaskPlan.Load().CreateTasksConfig().MetaCharacterRewardList;
        return rewards
            .Single(reward => reward.CharacterLevel == characterLevel && reward.TaskNo == LastTask)
            .MetaCharacterReward!.GetValidRewards()
            .Select(reward => (reward.Id, reward.Amount));
    }

    [Fact]
    public void BuyingOneSizeOfAnOfferEndsTheOfferInAllSizes()
    {
        var (offer, larger) = CreateOfferInTwoPackageSizes();
        AssertPurchaseEndsOfferInBothSizes(offer);
        AssertPurchaseEndsOfferInBothSizes(larger);

        void AssertPurchaseEndsOfferInBothSizes(ShopPackage bought)
        {
            // Each purchase gets its own MetaEntity, so that the second check cannot pass because
            // of the first purchase.
            var meta = new MetaEntity(null);
            meta.AddPurchase(bought);
            Assert.True(meta.IsPackageOfferUnavailable(offer));
            Assert.True(meta.IsPackageOfferUnavailable(larger));
        }
    }

    [Fact]
    public void BuyingABundleEndsItsOfferInAllPackageSizes()
    {
        var (offer, larger) = CreateOfferInTwoPackageSizes();
        var meta = new MetaEntity(null);
        // The larger size is two links away: the bundle contains the offer, and the offer is
        // linked to its larger size. Both must end.
        meta.AddPurchase(CreateBundleContainingOffer(offer));
        Assert.True(meta.IsPackageOfferUnavailable(offer));
        Assert.True(meta.IsPackageOfferUnavailable(larger));
    }

    [Fact]
    public void TheTotalSpentIncludesThePricesOfABoughtBundleAndTheOfferInIt()
    {
        var (offer, larger) = CreateOfferInTwoPackageSizes();
        var bundle = CreateBundleContainingOffer(offer);
        AssertTotalSpentAfterPurchase(offer, spentCents: offer.PriceCent);
        AssertTotalSpentAfterPurchase(larger, spentCents: larger.PriceCent);
        // The bundle costs 300 and the offer in it 100, so 400 cents are expected. The larger size
        // for 200 is linked to the offer but not bought, so it must not be added.
        AssertTotalSpentAfterPurchase(bundle, spentCents: bundle.PriceCent + offer.PriceCent);

        static void AssertTotalSpentAfterPurchase(ShopPackage bought, int? spentCents)
        {
            var meta = new MetaEntity(null);
            meta.AddPurchase(bought);
            Assert.Equal(spentCents, meta.GetTotalSpentCents());
        }
    }

    [Fact]
    public void BuyingAnOfferDoesNotMarkAnotherPackageAsPurchased()
    {
        var (offer, larger) = CreateOfferInTwoPackageSizes();
        Assert.All([offer, larger, CreateBundleContainingOffer(offer)], bought =>
        {
            var meta = new MetaEntity(null);
            meta.AddPurchase(bought);
            // Makes sure that the purchase was recorded at all, as the next check would also pass
            // without one.
            Assert.True(meta.HasAnyPurchase());
            Assert.False(meta.HasPurchasedPackage(NoAdsPackage));
        });
    }

    [Fact]
    public void BuyingAnOfferEndsNoOtherOffer()
    {
        var (offer, larger) = CreateOfferInTwoPackageSizes();
        var meta = new MetaEntity(null);
        // This offer has another id and no link to the two sizes, so it must leave both available.
        meta.AddPurchase(CreateOfferWithNoAdsPackage());
        Assert.False(meta.IsPackageOfferUnavailable(offer));
        Assert.False(meta.IsPackageOfferUnavailable(larger));
    }

    [Fact]
    public void BuyingAnOfferAlsoCountsAsBuyingItsExtraPackage()
    {
        var offer = CreateOfferWithNoAdsPackage();
        var meta = new MetaEntity(null);
        meta.AddPurchase(offer);
        Assert.True(meta.HasAnyPurchase());
        Assert.True(meta.HasPurchasedPackage(NoAdsPackage));
        // 400 for the offer and 7 for the package in it make 407 cents.
        Assert.Equal(offer.PriceCent + NoAdsPackage.PriceCent, meta.GetTotalSpentCents());
    }

    private static ShopGemPackage CreateOfferWithNoAdsPackage()
    {
        var offer = CreateOffer(4, priceCents: 400);
        offer.ExtraPackage = NoAdsPackage;
        return offer;
    }

    private static ShopGemPackage CreateBundleContainingOffer(ShopGemPackage offer)
    {
        var bundle = CreateOffer(3, priceCents: 300);
        bundle.ExtraPackage = offer;
        return bundle;
    }

    private static (ShopGemPackage Offer, ShopGemPackage Larger) CreateOfferInTwoPackageSizes()
    {
        // The link is set in both directions, so that the other size can be reached from either
        // one.
        var (offer, larger) = (CreateOffer(1, priceCents: 100), CreateOffer(2, priceCents: 200));
        (offer.PurchaserPackage, larger.RootPackage) = (larger, offer);
        return (offer, larger);
    }

    /// <summary>
    /// The offer started one second ago and runs for 100 seconds, so it is active during the whole
    /// test.
    /// </summary>
    private static ShopGemPackage CreateOffer(int id, int priceCents) =>
        new()
        {
            ID = id,
            PriceCent = priceCents,
            OfferStart = DateUtils.GetCurrentUnixMilliseconds() - 1000,
            OfferDuration = 100_000,
        };

    /// <summary>The offer first ran from 30 to 20 hours ago, and again from 5 hours ago.</summary>
    [Theory]
    [InlineData("the offer in this run", OfferId, 2, true)]
    [InlineData("a larger size in this run", LargerOfferPackageId, 2, true)]
    [InlineData("a larger size at the end of the first run", LargerOfferPackageId, 20, false)]
    [InlineData("another offer", UnrelatedOfferId, 2, false)]
    public void AnOfferInSeveralSizesCanBeBoughtOnceEachTimeItRuns(
        string purchase,
        int boughtId,
        int hoursSincePurchase,
        bool isOfferBlocked
    )
    {
        // The pause counts from the end of a run to the next start, so the first start lies 10 +
        // 15 + 5 = 30 hours back. A purchase 2 hours ago falls into the second run and blocks the
        // offer. One from 20 hours ago belongs to the first run and does not.
        const long Hour = 3_600_000,
            Duration = 10 * Hour,
            Pause = 15 * Hour,
            TimeSinceSecondStart = 5 * Hour;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        var offer = new ShopGemPackage
        {
            ID = OfferId,
            OfferStart = now - (Duration + Pause + TimeSinceSecondStart),
            OfferDuration = Duration,
            OfferInterval = Pause,
            PurchaserTierPackages = [new ShopGemPackage { ID = LargerOfferPackageId }, new ShopGemPackage { ID = LargestOfferPackageId }],
        };
        // The purchase is written as a saved entry, because its time must lie in the past.
        var meta = new MetaEntity { PurchasedItemEntities = [new() { ID = boughtId, PurchaseTime = now - hoursSincePurchase * Hour }] };
        Assert.True(isOfferBlocked == meta.IsPackageOfferUnavailable(offer), $"The player bought {purchase}.");
    }

    private const int OfferId = 1,
        LargerOfferPackageId = 11,
        LargestOfferPackageId = 12,
        UnrelatedOfferId = 99;

    [Fact]
    public void HiddenExperienceIsLeftOutOfTheDisplayedRewards()
    {
        const int CharacterLevel = 1,
            TaskNumber = 7;
        // The coins stand in the first list but have the highest Sorting. The expected order of
        // makeup (2) before coins (3) therefore comes from sorting both lists together and not
        // from joining them.
        var reward = new CombinedReward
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
        // This setting hides the XP, which would otherwise come first with its Sorting of 1.
        BalanceConfig.GetActiveBalanceValues().LevelRewardsConfig.XPShowConfig.ShowMetaTaskPopup = false;
        BalanceConfig.GetActiveBalanceValues().MakeoverTasksConfig.MetaCharacterRewardList =
        [
            new()
            {
                CharacterLevel = CharacterLevel,
                TaskNo = TaskNumber,
                MetaCharacterReward = reward,
            },
        ];
        // The expected id is the set without its level, so the "_1" at the end of SetIDLevel must
        // be split off.
        Assert.Equal(
            [ItemSetIDs.MakeUp, (int)CollectableType.Coin],
            MakeoverRewardHandler.GetTaskRewardsForDisplay(CharacterLevel, TaskNumber).Select(entry => entry.Id)
        );
    }
}
