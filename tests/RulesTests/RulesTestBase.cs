// The rules use static fields.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace RulesTests;

/// <summary>A new player with the built-in content. There is no game: a test sets only what its rule needs.</summary>
public abstract class RulesTestBase : IDisposable
{
    /// <summary>
    /// The test framework creates a new object for each test case, so each one gets its own folder,
    /// which Dispose deletes.
    /// </summary>
    private readonly DirectoryInfo _dataFolder = Directory.CreateTempSubdirectory("ribbonroom");

    protected RulesTestBase()
    {
        // The app must start before the player and the content are set up. The fixed seed makes
        // random results repeatable, and PassTime depends on the virtual time.
        App.Start(new(_dataFolder.FullName, UsesVirtualTime: true, RandomSeed: 1));
        CurrentGame.Player = new(Board) { IsInitialized = true };
        CurrentGame.RunningFeatures = Features;
        BalanceLoader.BuiltInBalanceConfig.BalanceValues = new();
        // Positions are added column by column, so two items put on an empty board land in
        // neighboring rows of the first column, and the last position is the opposite corner.
        for (int x = 0; x < Board.ColumnCount; x++)
        for (int y = 0; y < Board.RowCount; y++)
            Player.Positions.Add(new(new(x, y), new BoardCellEntity(new Coordinate(x, y)), item: null));
        CurrentGame.ItemChains = new(RemoteFeatures.ItemChains.Value, Player);
        ItemConfigRegistry.Instance.ReloadConfigs();
    }

    protected static BoardData Board => BoardDataLoader.LoadMainBoard();

    protected static PlayerSave Player => CurrentGame.Player!;

    /// <summary>
    /// The constructor hands this same object to CurrentGame, so a handler that a test adds later
    /// is seen there too.
    /// </summary>
    internal FakeFeatures Features { get; } = new();

    /// <summary>
    /// Receivers are static and would outlive the test. The app closes before its folder is
    /// deleted. An override must call this method.
    /// </summary>
    public virtual void Dispose()
    {
        EventBus.RemoveAllReceivers();
        App.CloseWithoutSaving();
        _dataFolder.Delete(recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Puts items such as "10_4" on the first free cells, which opens these cells.</summary>
    protected static void PutItemsOnBoard(params IEnumerable<string> items)
    {
        foreach (var item in items)
            PutItemOnBoard(item);
    }

    /// <inheritdoc cref="PutItemsOnBoard"/>
    protected static BoardPositionEntity PutItemOnBoard(string item)
    {
        // Needs a free cell: on a full board Find returns null and the next line throws.
        var position = Player.Positions.Find(position => position.Item is null)!;
        position.Cell.IsLocked = false;
        position.Item = ItemEntityFactory.Create(ItemKeyConverter.ParseItemInfo(item), "extra", position.Index);
        return position;
    }

    protected static void PassTime(double seconds) => Device.VirtualUtcNow = Device.VirtualUtcNow.AddSeconds(seconds);
}
