namespace RibbonRoom;

/// <summary>How a character is shown: her first outfit, her animations and her room.</summary>
public partial class CharacterVisuals
{
    public int CharacterLevel;
    public string Name = "";
    public float SocialPostOffsetY = 90;
    public string UnhappyClipName = "unhappy";
    public string NeutralClipName = "neutral";
    public string HappyClipName = "happy";
    public List<string> DefaultSkins = [];

    /// <summary>The name of the figure that shows the room of the character's story.</summary>
    public string? RoomFigureName;

    public string GetPostureClipName(string? posture) =>
        posture switch
        {
            Postures.Unhappy => UnhappyClipName,
            Postures.Neutral => NeutralClipName,
            _ => HappyClipName,
        };

    public bool HasRoom => RoomFigureName is not null;

    public CharacterAppearance GetAppearance(Outfit outfit, string? posture) =>
        new(outfit.GetSkinsForCharacter(this), GetPostureClipName(posture));
}
