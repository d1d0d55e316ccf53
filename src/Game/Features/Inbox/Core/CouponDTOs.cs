namespace RibbonRoom;

/// <summary>The player's coupons, as the backend sends them.</summary>
public sealed class CouponGetResponseDTO
{
    public List<CouponDTO>? coupons;
}

/// <summary>A coupon that the backend holds for one player. Each of the lists may be missing.</summary>
public sealed class CouponDTO
{
    public string coupon_id = "";
    public int description_id;
    public CustomDescriptionDTO? custom_description;
    public List<BoosterDTO>? boosters = [];
    public List<ItemDTO>? items = [];
    public List<CurrencyDTO>? currencies = [];
    public List<TutorialStepDTO>? tutorial_steps = [];
    public long created_at;
    public long updated_at;

    /// <summary>False if the coupon was used.</summary>
    public bool is_active;
}

public sealed class CustomDescriptionDTO
{
    public string? header;
    public string? text;
}

public sealed class BoosterDTO
{
    public int id;
    public int quantity;
}

public sealed class ItemDTO
{
    public int set_id;
    public int level;
    public int quantity;
}

public sealed class CurrencyDTO
{
    public int id;
    public int quantity;
}

public sealed class TutorialStepDTO
{
    public int index;
}

/// <summary>The request that reports coupons as used.</summary>
public sealed class CouponUsedPostRequestDTO
{
    public string user_id = "";
    public List<CouponUsedDTO> coupons = [];
}

public sealed class CouponUsedDTO
{
    public string coupon_id = "";
}

/// <summary>The ids of the coupons that now count as used.</summary>
public sealed class CouponUsedPostResponseDTO
{
    public List<string>? coupons;
}
