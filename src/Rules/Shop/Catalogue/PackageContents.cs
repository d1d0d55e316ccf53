namespace RibbonRoom;

/// <summary>
/// The contents of a package that is sold for money. <see cref="PickExactContentsToGrant"/> determines the exact contents when the player
/// clicks the price. These are granted even if the package changes later.
/// </summary>
public sealed record PackageContents(int Gems = 0, int Energy = 0) : IReward
{
    public IReadOnlyList<PackageBooster> Boosters { get; init; } = [];
    public IReadOnlyList<PackageItem> Items { get; init; } = [];
    public int Coins { get; init; }

    /// <summary>Experience points.</summary>
    public int Stars { get; init; }

    /// <summary>The event board to which the energy in the package is added, or null for the main board.</summary>
    [JsonIgnore]
    public BoardData? EventBoardReceivingEnergy { get; init; }

    /// <summary>Additional inventory slots.</summary>
    public int Slots { get; init; }

    /// <summary>The level of unlimited energy in the package, which determines how long it lasts.</summary>
    public int UnlimitedEnergyLevel { get; init; }

    /// <summary>The amount of a recurring event's currency in the package. Only the event's own offer can grant it.</summary>
    public int EventCurrency { get; init; }

    /// <summary>The id of the event that <see cref="EventCurrency"/> belongs to, or 0.</summary>
    public int EventID { get; init; }

    /// <summary>Contents for an event that is not running now. They are granted when the event runs again.</summary>
    [JsonIgnore]
    public PackageContents? ContentsForNextEventRun { get; init; }

    [JsonIgnore]
    public Sprite? EventCurrencySprite => EventWithOffers?.FindCurrencySprite();

    [JsonIgnore]
    public bool IsEmpty =>
        Gems + Coins + Stars + Energy + EventCurrency + Slots + UnlimitedEnergyLevel == 0 && Boosters.Count == 0 && Items.Count == 0;

    private IEventWithOffers? EventWithOffers => CurrentGame.RunningFeatures?.FindRecurringEvent<IEventWithOffers>(EventID);

    public static PackageContents CreateFromRewards(IEnumerable<RewardEntry> prizes)
    {
        var parts = prizes.ReplaceChestsWithContents().ToLookup(part => part.Kind);
        return new(AmountOf(CollectableType.Gem), AmountOf(CollectableType.Energy))
        {
            Coins = AmountOf(CollectableType.Coin),
            Stars = AmountOf(CollectableType.XP),
            Boosters =
            [
                .. parts[RewardKind.Booster].Select(booster => new PackageBooster { BoosterID = booster.Id, Amount = booster.Amount }),
            ],
            Items = [.. parts[RewardKind.Item].Select(CreatePackageItem)],
        };

        int AmountOf(CollectableType type) =>
            parts[RewardKind.Collectable].Where(currency => currency.Id == (int)type).Sum(currency => currency.Amount);
    }

    public PackageContents CombineWith(PackageContents more) =>
        this with
        {
            Gems = Gems + more.Gems,
            Energy = Energy + more.Energy,
            Coins = Coins + more.Coins,
            Stars = Stars + more.Stars,
            Slots = Slots + more.Slots,
            EventCurrency = EventCurrency + more.EventCurrency,
            EventID = PickNonZeroId(EventID, more.EventID),
            UnlimitedEnergyLevel = Math.Max(UnlimitedEnergyLevel, more.UnlimitedEnergyLevel),
            Boosters = [.. Boosters, .. more.Boosters],
            Items = [.. Items, .. more.Items],
            ContentsForNextEventRun = ContentsForNextEventRun is null
                ? more.ContentsForNextEventRun
                : ContentsForNextEventRun.CombineWith(more.ContentsForNextEventRun ?? new()),
        };

    private static int PickNonZeroId(int id, int otherId) => Math.Max(id, otherId);

    /// <summary>Moves event currency and event items to <see cref="ContentsForNextEventRun"/> if their event is not running.</summary>
    public PackageContents PostponeItemsOfInactiveEvent()
    {
        if (EventID == 0)
            return this;
        bool isEventRunning = EventWithOffers is { IsActive: true, IsAvailable: true };
        if (isEventRunning)
            return this;
        PackageContents postponed = new()
        {
            EventCurrency = EventCurrency,
            EventID = EventID,
            Items = [.. Items.Where(item => !IsMainBoardItem(item))],
        };
        if (postponed.IsEmpty)
            return this;
        return this with { EventCurrency = 0, Items = [.. Items.Where(IsMainBoardItem)], ContentsForNextEventRun = postponed };
    }

    private static bool IsMainBoardItem(PackageItem item) => CurrentGame.MainBoardData.BoardItemDictionary?.ContainsKey(item.SetID) == true;

    /// <summary>
    /// Returns the contents as they will be granted: random amounts are picked, and items of unavailable features are replaced by
    /// placeholders.
    /// </summary>
    public PackageContents PickExactContentsToGrant()
    {
        var resolvedItems = Items.Select(CreateRewardToGrant).Where(item => item.Amount > 0);
        return this with { Items = [.. resolvedItems.Select(CreatePackageItem)] };
    }

    private static RewardEntry CreateRewardToGrant(PackageItem item) =>
        RewardEntry
            .CreateForItem(item.SetID, item.LevelID, item.Amount)
            .CopyWithAmountWeights(item.AmountWeights)
            .ReplaceUnavailableItemOrEnergy()
            .CopyWithRandomAmount();

    /// <summary>Returns the items one by one, alternating between the different kinds.</summary>
    public IReadOnlyList<PackageItem> SplitIntoSingleItemsOfAlternatingKinds()
    {
        List<PackageItem> singleItems = [];
        int roundCount = Items.Select(item => item.Amount).DefaultIfEmpty().Max();
        for (int round = 0; round < roundCount; round++)
        {
            foreach (var item in Items)
            {
                if (item.Amount > round)
                    singleItems.Add(new() { SetID = item.SetID, LevelID = item.LevelID });
            }
        }
        return singleItems;
    }

    public IEnumerable<RewardEntry> GetAllRewards()
    {
        if (EventCurrency > 0)
            yield return RewardEntry.CreateForEventCurrency(EventCurrency, EventCurrencySprite);
        if (Gems > 0)
            yield return RewardEntry.CreateForCurrency((int)CollectableType.Gem, Gems);
        if (Coins > 0)
            yield return RewardEntry.CreateForCurrency((int)CollectableType.Coin, Coins);
        if (Stars > 0)
            yield return RewardEntry.CreateForCurrency((int)CollectableType.XP, Stars);
        if (Energy > 0)
            yield return RewardEntry.CreateForCurrency((int)CollectableType.Energy, Energy);
        var boosters = Boosters.Select(booster => RewardEntry.CreateForBooster(booster.BoosterID, booster.Amount));
        var items = Items.Select(item =>
            RewardEntry.CreateForItem(item.SetID, item.LevelID, item.Amount).CopyWithAmountWeights(item.AmountWeights)
        );
        // If the package contains a box from which the player picks an item, the box is shown last.
        bool areItemsShownLast = Items.Any(item =>
            CurrentGame.MainBoardData.GetItemInCurrentChainVersion(item.SetID, item.LevelID, skipWarning: true) is PickBoxBoardItem
        );
        foreach (var reward in areItemsShownLast ? boosters.Concat(items) : items.Concat(boosters))
            yield return reward;
        if (UnlimitedEnergyLevel > 0)
            yield return RewardEntry.CreateForUnlimitedEnergy(
                CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(UnlimitedEnergyLevel) / 1000
            );
    }

    /// <summary>
    /// Returns the rewards that fly to a counter or button after the purchase. Energy for an event flies only while its board is shown.
    /// </summary>
    public IEnumerable<RewardEntry> GetRewardsThatCanFly() =>
        GetAllRewards()
            .Select(reward => reward.ReplaceUnavailableItemOrEnergy(EventBoardReceivingEnergy))
            .Where(reward =>
                reward.Kind switch
                {
                    RewardKind.Item => RewardExtensions.FindFeatureThatStoresItem(reward.Id) == null,
                    RewardKind.Collectable => CurrencyKind.FindById(reward.Id) != null,
                    RewardKind.RecurringEventCurrency => false,
                    _ => true,
                }
            );

    private static PackageItem CreatePackageItem(RewardEntry item) =>
        new()
        {
            SetID = item.Id,
            LevelID = item.ItemLevel,
            Amount = item.Amount,
        };
}
