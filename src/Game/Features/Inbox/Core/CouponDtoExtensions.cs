/*
 * Maps coupons field by field in one direction and reduces them to their ids in the other.
 * CouponHandler uses both: ToCoupons after a fetch, CreateUsedCouponsRequest when a coupon was
 * used.
 */
namespace RibbonRoom;

/// <summary>Converts the backend's coupons into those of the game, and used coupons into a request to the backend.</summary>
public static class CouponDtoExtensions
{
    /// <summary>
    /// A missing response or list gives an empty list. CouponHandler converts only after it has
    /// found an id in each entry, which also rules out null entries.
    /// </summary>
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

    /// <summary>
    /// Only the ids travel, so the backend has to know the coupons already.
    /// </summary>
    public static UsedCouponsRequestDTO CreateUsedCouponsRequest(string userId, params Coupon[] coupons) =>
        new() { user_id = userId, coupons = [.. coupons.Select(coupon => new UsedCouponDTO { coupon_id = coupon.CouponId })] };

    /// <summary>
    /// Turns a missing list into an empty one, so that Coupon.HasReward can add up the counts
    /// without null checks.
    /// </summary>
    private static List<TModel> ConvertDtosToModels<TDto, TModel>(List<TDto>? dtos, Func<TDto, TModel> convert) =>
        [.. (dtos ?? []).Select(convert)];
}
