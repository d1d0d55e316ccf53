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

    [field: SavedTime(SavedTimeKind.Date)]
    public long CreatedAt { get; set; }

    [field: SavedTime(SavedTimeKind.Date)]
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

/// <summary>The player's coupons, as the backend sends them.</summary>
public sealed class CouponsResponseDTO
{
    public List<CouponDTO>? coupons;
}

/// <summary>A coupon that the backend holds for one player. Each of the lists may be missing.</summary>
public sealed class CouponDTO
{
    public string coupon_id = "";
    public int description_id;
    public CouponDescriptionDTO? custom_description;
    public List<CouponBoosterDTO>? boosters = [];
    public List<CouponItemDTO>? items = [];
    public List<CouponCurrencyDTO>? currencies = [];
    public List<TutorialStepSkippedByCouponDTO>? tutorial_steps = [];
    public long created_at;
    public long updated_at;

    /// <summary>False if the coupon was used.</summary>
    public bool is_active;
}

public sealed class CouponDescriptionDTO
{
    public string? header;
    public string? text;
}

public sealed class CouponBoosterDTO
{
    public int id;
    public int quantity;
}

public sealed class CouponItemDTO
{
    public int set_id;
    public int level;
    public int quantity;
}

public sealed class CouponCurrencyDTO
{
    public int id;
    public int quantity;
}

public sealed class TutorialStepSkippedByCouponDTO
{
    public int index;
}

/// <summary>The request that reports coupons as used.</summary>
public sealed class UsedCouponsRequestDTO
{
    public string user_id = "";
    public List<UsedCouponDTO> coupons = [];
}

public sealed class UsedCouponDTO
{
    public string coupon_id = "";
}

/// <summary>The ids of the coupons that now count as used.</summary>
public sealed class UsedCouponsResponseDTO
{
    public List<string>? coupons;
}

/// <summary>Converts the backend's coupons into those of the game, and used coupons into a request to the backend.</summary>
public static class CouponDtoExtensions
{
    public static List<Coupon> ToCoupons(this CouponsResponseDTO? response) => [.. (response?.coupons ?? []).Select(ToCoupon)];

    public static Coupon ToCoupon(this CouponDTO dto) =>
        new()
        {
            CouponId = dto.coupon_id,
            DescriptionId = dto.description_id,
            CustomDescription = dto.custom_description is { } text ? new() { Header = text.header, Text = text.text } : null,
            Boosters = ConvertDtosToModels(dto.boosters, part => new CouponBoosterReward { Id = part.id, Quantity = part.quantity }),
            Items = ConvertDtosToModels(dto.items, part => new CouponItemReward
            {
                SetId = part.set_id,
                Level = part.level,
                Quantity = part.quantity,
            }),
            Currencies = ConvertDtosToModels(dto.currencies, part => new CouponCurrencyReward { Id = part.id, Quantity = part.quantity }),
            TutorialSteps = ConvertDtosToModels(dto.tutorial_steps, part => new TutorialStepSkippedByCoupon { Index = part.index }),
            CreatedAt = dto.created_at,
            UpdatedAt = dto.updated_at,
            IsActive = dto.is_active,
        };

    public static UsedCouponsRequestDTO CreateUsedCouponsRequest(string userId, params Coupon[] coupons) =>
        new() { user_id = userId, coupons = [.. coupons.Select(coupon => new UsedCouponDTO { coupon_id = coupon.CouponId })] };

    private static List<TModel> ConvertDtosToModels<TDto, TModel>(List<TDto>? dtos, Func<TDto, TModel> convert) =>
        [.. (dtos ?? []).Select(convert)];
}
