/*
 * Pairs a version number with a player level, both 0 by default.
 */
namespace RibbonRoom;

public class PlayerLevelAtFirstStartOfVersion(int versionNumber, int level)
{
    public int VersionNumber = versionNumber;
    public int Level = level;

    public PlayerLevelAtFirstStartOfVersion()
        : this(0, 0) { }
}
