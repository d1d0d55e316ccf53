namespace Tests.ModelTests;

/// <summary>The base of tests that need a new player with the built-in balance values and item chains, but no screen.</summary>
public abstract class ModelTestBase : IDisposable
{
    protected readonly HeadlessEngine Engine = new();

    protected ModelTestBase()
    {
        // The controller is disabled, so that it holds the player's data but starts no game.
        new Node("Master").AddComponent<MasterController>().Enabled = false;
        MasterController.Instance.SetBoardEntity(new(Board));
        for (int x = 0; x < Board.ColumnCount; x++)
        for (int y = 0; y < Board.RowCount; y++)
            Player.Positions.Add(new(new(x, y), new BoardCellEntity(new Coordinate(x, y)), item: null));
        CreateItemChains();
    }

    protected static BoardEntity Player => MasterController.Instance.BoardEntity;

    protected static UserEntity User => Player.User;

    protected static BoardData Board => BoardDataLoader.LoadMainBoard();

    protected static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();

    protected static FeatureManager FeatureHandlers => MasterController.Instance.FeatureManager;

    protected static ItemChainManager ItemChains => FeatureHandlers.ItemChainManager;

    public void Dispose()
    {
        Engine.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static T GetItemData<T>(int setID, int level) =>
        Assert.IsAssignableFrom<T>(Board.GetItemDataWithoutReplacement(setID, level));

    protected static List<SpawnableItemConfig> CreateSpawnOutputs(params (string Item, float Share)[] rows) =>
        [.. rows.Select(row => new SpawnableItemConfig { SetIDLevel = row.Item, Probability = row.Share })];

    /// <summary>Closes the game: replaces the player's data by what a save file would contain, and removes all features.</summary>
    internal static void CloseGame()
    {
        FeatureHandlers.RemoveAllHandlers();
        MasterController.Instance.SetBoardEntity(JsonUtils.Deserialize<BoardEntity>(JsonUtils.SerializeWithRetries(Player)));
    }

    /// <summary>Creates the item chains for the player's level, as the start of the game does.</summary>
    protected static void CreateItemChains() => FeatureHandlers.InitializeItemChainManager(Player);

    protected static ItemEntity PutItemOnBoard(int cell, int setID, int level)
    {
        var item = ItemEntityFactory.Create(new(setID, level), "extra", Player.Positions[cell].Index);
        Player.Positions[cell].Item = item;
        return item;
    }

    protected static string[] GetWonItemCodes() => [.. User.ActiveRewards.Select(reward => reward.ToItemInfo().ToString())];
}

/// <summary>A feature that does nothing but call <see cref="UpdateAction"/> in each update.</summary>
public class TestFeatureHandler : FeatureHandlerBase
{
    public Action? UpdateAction { get; set; }

    public override void UpdateFeature() => UpdateAction?.Invoke();
}
