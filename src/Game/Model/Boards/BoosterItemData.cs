/*
 * Keeps one booster's numbers, name and pictures in plain mutable fields; until they are filled,
 * numbers are 0 and sprites are null.
 */
namespace VevazAzovaz.Model;

/// <summary>The description of one booster.</summary>
public partial class BoosterItemData
{
    public int ID;
    public string Name = "";
    public int RequiredLevel;
    public int PackCount;
    public int RequiredGem;
    public Sprite? BoosterImage;
    public Sprite? BoosterImageSmall;
    public Sprite? BoosterInactiveImage;
    public Sprite? BoosterCountBackground;
    public Sprite? BoosterInactiveCountBackground;
}
