namespace RibbonRoom;

/// <summary>
/// A coupon for one player. It grants rewards, skips tutorial steps, or both. While the player claims it, it is also kept in the save.
/// </summary>
public sealed class Coupon : IReward
{
    public string CouponId { get; set; } = "";
    public int DescriptionId { get; set; }
    public CouponHeaderAndText? CustomDescription { get; set; }
    public List<CouponBoosterReward> Boosters { get; set; } = [];
    public List<CouponItemReward> Items { get; set; } = [];
    public List<CouponCurrencyReward> Currencies { get; set; } = [];
    public List<TutorialStepSkippedByCoupon> TutorialSteps { get; set; } = [];
    public long CreatedAt { get; set; }
    public long UpdatedAt { get; set; }
    public bool IsActive { get; set; }

    /// <summary>Returns all rewards except experience, which the player can only get by playing.</summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [
            .. Items.Select(item => RewardEntry.CreateForItem(item.SetId, item.Level, item.Quantity)),
            .. Boosters.Select(booster => RewardEntry.CreateForBooster(booster.Id, booster.Quantity)),
            .. Currencies
                .Where(currency => currency.Id != (int)CollectableType.XP)
                .Select(currency => RewardEntry.CreateForCurrency(currency.Id, currency.Quantity)),
        ];

    public void MarkAsUsed() => IsActive = false;

    public bool HasReward() => Items.Count + Boosters.Count + Currencies.Count > 0;

    public override string ToString() =>
        $"Coupon {{ CouponId: {CouponId}, DescriptionId: {DescriptionId}, CustomDescription: {CustomDescription}, "
        + $"Boosters: [{string.Join(", ", Boosters)}], Items: [{string.Join(", ", Items)}], "
        + $"Currencies: [{string.Join(", ", Currencies)}], TutorialSteps: [{string.Join(", ", TutorialSteps)}], "
        + $"CreatedAt: {CreatedAt}, UpdatedAt: {UpdatedAt}, IsActive: {IsActive} }}";
}

public sealed class CouponHeaderAndText
{
    public string? Header { get; set; }
    public string? Text { get; set; }

    public override string ToString() => $"CustomDescription {{ Header: {Header}, Text: {Text} }}";
}

public sealed class CouponBoosterReward
{
    public int Id { get; set; }
    public int Quantity { get; set; }

    public override string ToString() => $"Booster {{ Id: {Id}, Quantity: {Quantity} }}";
}

public sealed class CouponItemReward
{
    public int SetId { get; set; }
    public int Level { get; set; }
    public int Quantity { get; set; }

    public override string ToString() => $"Item {{ SetId: {SetId}, Level: {Level}, Quantity: {Quantity} }}";
}

/// <summary>A currency as a reward. The id is that of a <c>CollectableType</c>.</summary>
public sealed class CouponCurrencyReward
{
    public int Id { get; set; }
    public int Quantity { get; set; }

    public override string ToString() => $"Currency {{ Id: {Id}, Quantity: {Quantity} }}";
}

/// <summary>A tutorial step that the coupon marks as completed.</summary>
public sealed class TutorialStepSkippedByCoupon
{
    public int Index { get; set; }

    public override string ToString() => $"TutorialStep {{ Index: {Index} }}";
}
