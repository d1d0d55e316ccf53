/*
 * Sets up a headless game for tests of the game model. The constructor adds the GameRoot
 * component, gives it a new save, fills the board with empty cells and then builds the item chains
 * from that save. The static properties look up the current objects on each access, so they follow
 * when CloseGame replaces the save. To simulate a restart, a test calls CloseGame and then
 * CreateItemChains.
 */
namespace Tests.ModelTests;

/// <summary>A new player with the built-in balance values and item chains, but no screen.</summary>
public abstract class GameModelTestBase : IDisposable
{
    protected readonly HeadlessGame Engine = new();

    protected GameModelTestBase()
    {
        // The disabled controller holds the player's data but starts no game.
        new Node("Master").AddComponent<GameRoot>().Enabled = false;
        GameRoot.Instance.SaveStore.SetPlayerSave(new(Board));
        // The row runs fastest, so successive cell indexes go down one column before the next
        // begins.
        for (int x = 0; x < Board.ColumnCount; x++)
        for (int y = 0; y < Board.RowCount; y++)
            Player.Positions.Add(new(new(x, y), new BoardCellEntity(new Coordinate(x, y)), item: null));
        CreateItemChains();
    }

    protected static PlayerSave Player => GameRoot.Instance.PlayerSave;

    protected static UserEntity User => Player.User;

    protected static BoardData Board => BoardDataLoader.LoadMainBoard();

    protected static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();

    protected static FeatureManager FeatureManager => GameRoot.Instance.FeatureManager;

    protected static ItemChainManager ItemChainManager => CurrentGame.ItemChains;

    public void Dispose()
    {
        Engine.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static T GetItemData<T>(int itemSetId, int itemLevel) => Assert.IsAssignableFrom<T>(Board.GetItemData(itemSetId, itemLevel));

    protected static List<SpawnableItemConfig> CreateSpawnableItems(params (string Item, float Share)[] itemProbabilities) =>
        [.. itemProbabilities.Select(row => new SpawnableItemConfig { SetIDLevel = row.Item, Probability = row.Share })];

    /// <summary>Replaces the player's data by what a save file would contain, and removes all features.</summary>
    internal static void CloseGame()
    {
        FeatureManager.RemoveAllHandlers();
        // The round trip through JSON creates new objects, so items and tasks fetched earlier must
        // be read again from Player.
        GameRoot.Instance.SaveStore.SetPlayerSave(JsonUtils.Deserialize<PlayerSave>(JsonUtils.SerializeWithRetries(Player)));
    }

    protected static void CreateItemChains()
    {
        // Call this again after changing the level or balance values, because the chains already
        // built do not follow.
        CurrentGame.ItemChains = new(RemoteFeatures.ItemChains.Value, Player);
        ItemConfigRegistry.Instance.ReloadConfigs();
    }

    protected static ItemEntity PutItemOnBoard(int cellIndex, int itemSetId, int itemLevel)
    {
        // The item stores the index of its cell and the cell stores the item, so both must be set
        // together.
        var item = ItemEntityFactory.Create(new(itemSetId, itemLevel), "extra", Player.Positions[cellIndex].Index);
        Player.Positions[cellIndex].Item = item;
        return item;
    }

    protected static string[] GetItemCodesInRewardsArea() => [.. User.ActiveRewards.Select(reward => reward.ToItemInfo().ToString())];
}

public class TestFeatureHandler : FeatureHandlerBase
{
    public Action? ActionInEachUpdate { get; set; }

    public override void UpdateFeature() => ActionInEachUpdate?.Invoke();
}
