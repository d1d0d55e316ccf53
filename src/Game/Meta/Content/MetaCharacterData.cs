namespace RibbonRoom;

/// <summary>How a character is shown: her first outfit, her animations and her room.</summary>
public partial class MetaCharacterData
{
    public int Level;
    public string Name = "";
    public float PostOffsetY = 90;
    public string CharacterUnhappyAnimation = "unhappy";
    public string CharacterNeutralAnimation = "neutral";
    public string CharacterHappyAnimation = "happy";
    public List<string> DefaultSkins = [];

    /// <summary>The name of the figure that shows the room of the character's story.</summary>
    public string? RoomFigureName;

    public string GetPostureAnimation(string? posture) =>
        posture switch
        {
            Postures.Unhappy => CharacterUnhappyAnimation,
            Postures.Neutral => CharacterNeutralAnimation,
            _ => CharacterHappyAnimation,
        };

    public bool HasRoom => RoomFigureName is not null;

    public void ShowRoomOnFigure(Figure room)
    {
        if (!HasRoom || room.Data?.Name == RoomFigureName)
            return;
        room.Data = FigureData.Get(RoomFigureName!);
        room.PlayClip("idle", loop: true);
    }

    public CharacterPicture GetPicture(Outfit outfit, string? posture) => new(outfit.GetSkinsOf(this), GetPostureAnimation(posture));
}
