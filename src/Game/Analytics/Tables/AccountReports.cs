/*
 * Registers a single report for account changes, "social_login_status". Linking, unlinking and
 * deleting all arrive as AccountLinkChanged, so only the "is_delete" and "is_login" values tell
 * them apart; the rest describes the account and the player's state.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports about accounts that the player links, unlinks or deletes.</summary>
internal sealed class AccountReports : AnalyticsReportGroup
{
    public AccountReports() =>
        AddReport<AccountLinkChanged>("social_login_status")
            .AddBoolAsZeroOrOne("is_delete", e => e.IsAccountDeletion)
            .AddBoolAsZeroOrOne("is_login", e => e.IsLogin)
            .AddText("user_id", e => e.PlatformUserId)
            .AddText("platform", e => e.Platform)
            .AddPlayerValues(
                "level level_balance coin_balance gem_balance booster_balance energy_balance item_task_max meta_level meta_task_max"
            )
            .AddPlayerValues("is_tester")
            .AddSeasonPassValues();
}
