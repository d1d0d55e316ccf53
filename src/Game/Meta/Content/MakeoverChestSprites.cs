namespace RibbonRoom;

/// <summary>The pictures that the makeover's rewards share.</summary>
public sealed class MakeoverChestSprites
{
    public Sprite LevelUpChestSprite => Sprite.Get("chest-closed");
    public Sprite CharacterRewardChestSprite => Sprite.Get("chest-closed");
}

/// <summary>The size of portraits, and the faces that every player may choose from the start.</summary>
public sealed class DefaultAvatarPortraits
{
    public int PortraitSizePixels = 360;
    public OrderedDictionary<string, CharacterPicture> DefaultPortraitsById = [];
}
