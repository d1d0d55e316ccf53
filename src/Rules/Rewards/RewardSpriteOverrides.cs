/*
 * Looks up replacement sprite names in content data that is read on the first use of `Current` and
 * then kept.
 */
namespace RibbonRoom;

/// <summary>Sprites that replace the board's own sprites of items and boosters.</summary>
public sealed class RewardSpriteOverrides
{
    private static readonly PerGame<Lazy<RewardSpriteOverrides>> LoadedOverrides = new(static () => new(Load));

    public Dictionary<string, string> BoardItemSprites = [];
    public Dictionary<int, string> BoosterSprites = [];

    public static RewardSpriteOverrides Current => LoadedOverrides.Value.Value;

    /// <summary>
    /// If deserializing yields null, an instance with empty dictionaries is used, so both lookups
    /// return null.
    /// </summary>
    private static RewardSpriteOverrides Load() => JsonUtils.DeserializeContentFile<RewardSpriteOverrides>("rewards/sprites") ?? new();

    /// <summary>
    /// Set 12 at level 3 is looked up under the key "12_3".
    /// </summary>
    public Sprite? FindItemSprite(int itemSetId, int level) => FindSprite(BoardItemSprites, $"{itemSetId}_{level}");

    public Sprite? FindBoosterSprite(int boosterId) => FindSprite(BoosterSprites, boosterId);

    private static Sprite? FindSprite<TKey>(Dictionary<TKey, string> spriteNames, TKey key)
        where TKey : notnull => spriteNames.TryGetValue(key, out string? name) ? Sprite.Get(name) : null;
}
