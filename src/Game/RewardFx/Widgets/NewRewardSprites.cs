namespace RibbonRoom;

/// <summary>Pictures, by name, that stand for a reward in place of the board's own.</summary>
public sealed class NewRewardSprites
{
    public Dictionary<string, string> BoardItemSprites = [];
    public Dictionary<int, string> BoosterSprites = [];

    public static NewRewardSprites Load() => JsonUtils.LoadFromFile<NewRewardSprites>("rewards/sprites")!;

    public Sprite? GetBoardItemSprite(int setID, int level) => Find(BoardItemSprites, $"{setID}_{level}");

    public Sprite? GetBoosterSprite(int boosterID) => Find(BoosterSprites, boosterID);

    private static Sprite? Find<TKey>(Dictionary<TKey, string> table, TKey key)
        where TKey : notnull => table.TryGetValue(key, out string? name) ? Sprite.Get(name) : null;
}
