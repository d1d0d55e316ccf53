/*
 * Adds members to three types by extension: OpenLevelUpPopup does nothing, and both gem panel
 * nodes are null although their type is non-nullable.
 */
namespace VevazAzovaz.RewardFx;

internal static class PendingMembers
{
    extension(UserXPController xp)
    {
        public void OpenLevelUpPopup(int a, List<RegularReward>? b, LevelUpReward? c, LevelItem? d, UserEntity? e, EventEntity? f) { }
    }
    extension(MetaContextService meta) { public Node TopGemPanelMeta => null!; }
    extension(GameplayScaledCanvasView view) { public Node TopGemPanelGameplay => null!; }
}
