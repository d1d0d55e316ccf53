namespace RibbonRoom;

/// <summary>The sprites of the multiplier. Each list contains three: for x1, for x2 and for all higher multipliers.</summary>
public sealed class EnergyMultiplierSprites
{
    public Sprite[] ButtonSprites = [],
        EnergySprites = [],
        SpawnerEnergySprites = [];

    public Sprite GetButtonSprite(int multiplier) => GetSpriteForMultiplier(ButtonSprites, multiplier);

    public Sprite GetEnergySprite(int multiplier) => GetSpriteForMultiplier(EnergySprites, multiplier);

    public Sprite GetSpawnerEnergySprite(int multiplier) => GetSpriteForMultiplier(SpawnerEnergySprites, multiplier);

    private static Sprite GetSpriteForMultiplier(Sprite[] variants, int multiplier) => variants[multiplier is 1 or 2 ? multiplier - 1 : 2];
}
