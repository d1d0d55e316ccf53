namespace RibbonRoom;

/// <summary>The sprites of the chests for level-ups and makeover rewards.</summary>
public sealed class MakeoverChestSprites
{
    public Sprite LevelUpChestSprite => Sprite.Get("chest-closed");
    public Sprite CharacterRewardChestSprite => Sprite.Get("chest-closed");
}

/// <summary>The size of portraits, and the portraits that all players can choose from the start.</summary>
public sealed class DefaultAvatarPortraits
{
    public int PortraitSizePixels = 360;
    public OrderedDictionary<string, CharacterAppearance> DefaultPortraitsById = [];
}
