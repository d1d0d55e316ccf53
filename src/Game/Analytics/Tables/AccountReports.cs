using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>That a player has linked, left or deleted an account.</summary>
internal sealed class AccountReports : ReportTable
{
    public AccountReports() =>
        Row<SocialLoginStatusChange>("social_login_status")
            .Of(e => e.BoardEntity)
            .Flag("is_delete", e => e.IsDelete)
            .Flag("is_login", e => e.IsLogin)
            .Text("user_id", e => e.PlatformUser)
            .Text("platform", e => e.Platform)
            .Player("level level_balance coin_balance gem_balance booster_balance energy_balance item_task_max meta_level meta_task_max")
            .Player("is_tester")
            .Season();
}
