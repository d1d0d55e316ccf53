namespace RibbonRoom;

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
