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

public static class PendingMaster
{
    extension(MasterController master)
    {
        public CanvasEvent.DismissLevelUpPopup WaitingLevelUpDismissEvent { get => default; set { } }
        public void ClearWaitingNewLevelData() { }
        public Sprite? GetBoosterSprite(int id) => null;
        public Sprite? GetBoardItemSprite(int set, int level) => null;
    }
}
