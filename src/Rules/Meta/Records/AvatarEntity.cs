/*
 * Keeps the ID of the selected portrait icon, with a default for new saves, and the level for
 * which an icon was last shown.
 */
namespace RibbonRoom;

/// <summary>The saved choice of the player's portrait.</summary>
public class AvatarEntity
{
    public string SelectedAvatarIconID = "character_orlan";
    public int LastShownAvatarIconLevel = 1;
    public HashSet<int> WaitingPortraitScreenShots = [];

    public AvatarEntity() { }

    public AvatarEntity(int metaLevel) => LastShownAvatarIconLevel = metaLevel;
}
