/*
 * Builds the game's coupon models from a backend response and, for the way back, a request that
 * names used coupons by id. ToRuntimeCoupons runs each entry through ToRuntimeCoupon, which leaves
 * the lists to Each.
 */
namespace RibbonRoom;

/// <summary>Between what travels and what the game works with.</summary>
public static class CouponMappingExtensions
{
    /// <summary>
    /// Without a response or a list in it, the result is empty and not null.
    /// </summary>
    public static List<CouponModel> ToRuntimeCoupons(this CouponGetResponseDTO? response) =>
        [.. (response?.coupons ?? []).Select(ToRuntimeCoupon)];

    /// <summary>
    /// A missing custom description stays null, and CouponClientModel then shows its general texts
    /// instead.
    /// </summary>
    public static CouponModel ToRuntimeCoupon(this CouponDTO dto) =>
        new()
        {
            CouponId = dto.coupon_id,
            DescriptionId = dto.description_id,
            CustomDescription = dto.custom_description is { } words ? new() { Header = words.header, Text = words.text } : null,
            Boosters = Each(dto.boosters, part => new CouponBoosterReward { Id = part.id, Quantity = part.quantity }),
            Items = Each(dto.items, part => new CouponItemReward
            {
                SetId = part.set_id,
                Level = part.level,
                Quantity = part.quantity,
            }),
            Currencies = Each(dto.currencies, part => new CouponCurrencyReward { Id = part.id, Quantity = part.quantity }),
            TutorialSteps = Each(dto.tutorial_steps, part => new TutorialStep { Index = part.index }),
            CreatedAt = dto.created_at,
            UpdatedAt = dto.updated_at,
            IsActive = dto.is_active,
        };

    public static CouponUsedPostRequestDTO CreateUsedPostRequest(string userId, params CouponModel[] coupons) =>
        new() { user_id = userId, coupons = [.. coupons.Select(coupon => new CouponUsedDTO { coupon_id = coupon.CouponId })] };

    /// <summary>
    /// Converts in the order of the list and gives an empty list for null, so a coupon without
    /// boosters, for example, has zero of them.
    /// </summary>
    private static List<TModel> Each<TDto, TModel>(List<TDto>? parts, Func<TDto, TModel> convert) => [.. (parts ?? []).Select(convert)];
}
