namespace RibbonRoom;

/// <summary>
/// What a package holds. It is settled once, in <see cref="ResolveRandomAmounts"/>, as its price is pressed; that is what is paid, thanked for and
/// flown, for by then the package may hold something else.
/// </summary>
public sealed record PackageContents(int Gems = 0, int Energy = 0) : IReward
{
    public IReadOnlyList<PackageBooster> Boosters { get; init; } = [];
    public IReadOnlyList<PackageItem> Items { get; init; } = [];
    public int Coins { get; init; }

    /// <summary>Experience.</summary>
    public int Stars { get; init; }

    /// <summary>The board whose energy the buyer gets; none for the main board.</summary>
    [JsonIgnore]
    public BoardData? EnergyBoard { get; init; }

    /// <summary>Room in the bag.</summary>
    public int Slots { get; init; }

    /// <summary>A key of the board's table of durations.</summary>
    public int UnlimitedEnergyLevel { get; init; }

    /// <summary>Currency of the event to which an offer belongs. The offer pays it, for only the event knows where it is kept.</summary>
    public int EventCurrency { get; init; }

    /// <summary>The number of that event, or 0.</summary>
    public int EventID { get; init; }

    /// <summary>What only the event can take, and is owed to the player until it runs again.</summary>
    [JsonIgnore]
    public PackageContents? PostponedContents { get; init; }

    [JsonIgnore]
    public Sprite? EventCurrencySprite
    {
        get
        {
            var seller = FindRecurringEvent();
            // One that sleeps has not loaded its pictures.
            if (seller == null || !seller.HasContent())
                return null;
            return (seller as IEventCurrencyHandler)?.GetEventCurrencySprite();
        }
    }

    [JsonIgnore]
    public bool IsEmpty =>
        Gems + Coins + Stars + Energy + EventCurrency + Slots + UnlimitedEnergyLevel == 0 && Boosters.Count == 0 && Items.Count == 0;

    public RecurringEventHandlerBase? FindRecurringEvent() =>
        CurrentGame.Features?.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(EventID);

    /// <summary>The same things, wherever they were listed.</summary>
    public static PackageContents CreateFromRewards(IEnumerable<RewardEntry> prizes)
    {
        var parts = prizes.UnpackChests().ToLookup(part => part.Kind);
        return new(AmountOf(CollectableType.Gem), AmountOf(CollectableType.Energy))
        {
            Coins = AmountOf(CollectableType.Coin),
            Stars = AmountOf(CollectableType.XP),
            Boosters =
            [
                .. parts[GameRewardType.Booster].Select(booster => new PackageBooster { BoosterID = booster.Id, Amount = booster.Amount }),
            ],
            Items = [.. parts[GameRewardType.Item].Select(CreatePackageItem)],
        };

        int AmountOf(CollectableType type) =>
            parts[GameRewardType.Collectable].Where(currency => currency.Id == (int)type).Sum(currency => currency.Amount);
    }

    /// <summary>Both in one.</summary>
    public PackageContents CombineWith(PackageContents more) =>
        this with
        {
            Gems = Gems + more.Gems,
            Energy = Energy + more.Energy,
            Coins = Coins + more.Coins,
            Stars = Stars + more.Stars,
            Slots = Slots + more.Slots,
            EventCurrency = EventCurrency + more.EventCurrency,
            EventID = Math.Max(EventID, more.EventID),
            UnlimitedEnergyLevel = Math.Max(UnlimitedEnergyLevel, more.UnlimitedEnergyLevel),
            Boosters = [.. Boosters, .. more.Boosters],
            Items = [.. Items, .. more.Items],
            PostponedContents = PostponedContents is null
                ? more.PostponedContents
                : PostponedContents.CombineWith(more.PostponedContents ?? new()),
        };

    /// <summary>What an event that does not run cannot take is kept for <see cref="PostponedContents"/>.</summary>
    public PackageContents PostponeEventItems()
    {
        if (EventID == 0)
            return this;
        bool isEventRunning = FindRecurringEvent() is { IsActive: true, IsInitialized: true };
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
        return this with { EventCurrency = 0, Items = [.. Items.Where(IsMainBoardItem)], PostponedContents = postponed };
    }

    private static bool IsMainBoardItem(PackageItem item) => CurrentGame.MainBoardData.BoardItemDictionary?.ContainsKey(item.SetID) == true;

    /// <summary>As the player gets it: what is left to chance is drawn, and a feature that is away has stand-ins for its things.</summary>
    public PackageContents ResolveRandomAmounts()
    {
        var resolvedItems = Items.Select(ResolveItem).Where(item => item.Amount > 0);
        return this with { Items = [.. resolvedItems.Select(CreatePackageItem)] };
    }

    private static RewardEntry ResolveItem(PackageItem item) =>
        RewardEntry
            .CreateItem(item.SetID, item.LevelID, item.Amount)
            .CopyWithAmountRange(item.AmountWeights)
            .ConvertForBoard()
            .CopyWithPickedAmount();

    /// <summary>One of each kind in turn, so that the pile of won items is mixed.</summary>
    public IReadOnlyList<PackageItem> GetInterleavedItems()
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

    public IEnumerable<RewardEntry> GetUncheckedEntries()
    {
        if (EventCurrency > 0)
            yield return RewardEntry.CreateEventCurrency(EventCurrency, EventCurrencySprite);
        if (Gems > 0)
            yield return RewardEntry.CreateCurrency((int)CollectableType.Gem, Gems);
        if (Coins > 0)
            yield return RewardEntry.CreateCurrency((int)CollectableType.Coin, Coins);
        if (Stars > 0)
            yield return RewardEntry.CreateCurrency((int)CollectableType.XP, Stars);
        if (Energy > 0)
            yield return RewardEntry.CreateCurrency((int)CollectableType.Energy, Energy);
        var boosters = Boosters.Select(booster => RewardEntry.CreateBooster(booster.BoosterID, booster.Amount));
        var items = Items.Select(item =>
            RewardEntry.CreateItem(item.SetID, item.LevelID, item.Amount).CopyWithAmountRange(item.AmountWeights)
        );
        // A box from which the player picks is the crown of it all.
        bool endsWithBox = Items.Any(item =>
            CurrentGame.MainBoardData.GetBoardItemData(item.SetID, item.LevelID, skipWarning: true) is BoardItemPickBox
        );
        foreach (var prize in endsWithBox ? boosters.Concat(items) : items.Concat(boosters))
            yield return prize;
        if (UnlimitedEnergyLevel > 0)
            yield return RewardEntry.CreateUnlimitedEnergy(
                CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(UnlimitedEnergyLevel) / 1000
            );
    }

    /// <summary>Neither what a feature has taken for itself, nor an event's own energy elsewhere than on its board.</summary>
    public IEnumerable<RewardEntry> GetFlyingRewards() =>
        GetUncheckedEntries()
            .Select(prize => prize.ConvertForBoard(EnergyBoard))
            .Where(prize =>
                prize.Kind switch
                {
                    GameRewardType.Item => RewardExtensions.FindFeatureThatKeepsItem(prize.Id) == null,
                    GameRewardType.Collectable => CounterCurrency.FindByItemSetId(prize.Id) != null,
                    GameRewardType.RecurringEventCurrency => false,
                    _ => true,
                }
            );

    private static PackageItem CreatePackageItem(RewardEntry item) =>
        new()
        {
            SetID = item.Id,
            LevelID = item.Level,
            Amount = item.Amount,
        };
}
