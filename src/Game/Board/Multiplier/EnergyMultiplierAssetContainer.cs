namespace RibbonRoom;

/// <summary>The multiplier's pictures, each for x1, for x2 and for anything higher.</summary>
public sealed class EnergyMultiplierAssetContainer
{
    public Sprite[] Buttons = [],
        Energies = [],
        SpawnerMarks = [];

    public Sprite GetButtonSprite(int multiplier) => Pick(Buttons, multiplier);

    public Sprite GetEnergySprite(int multiplier) => Pick(Energies, multiplier);

    public Sprite GetSpawnerEnergySprite(int multiplier) => Pick(SpawnerMarks, multiplier);

    private static Sprite Pick(Sprite[] variants, int multiplier) => variants[multiplier is 1 or 2 ? multiplier - 1 : 2];
}
