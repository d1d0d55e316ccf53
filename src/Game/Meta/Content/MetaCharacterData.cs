namespace RibbonRoom;

/// <summary>How a character is staged: what she wears at first, how she moves and what stands behind her.</summary>
public partial class MetaCharacterData
{
    public int Level;
    public string Name = "";
    public float RevealInstagramOffsetY = 90;
    public string CharacterUnhappyAnimation = "unhappy";
    public string CharacterNeutralAnimation = "neutral";
    public string CharacterHappyAnimation = "happy";
    public List<string> DefaultSkins = [];

    /// <summary>The figure that is the room of her story.</summary>
    public string? BackgroundAnimationReference;

    public string GetPostureAnimation(string? posture) =>
        posture switch
        {
            Postures.Unhappy => CharacterUnhappyAnimation,
            Postures.Neutral => CharacterNeutralAnimation,
            _ => CharacterHappyAnimation,
        };

    public bool HasRoom => BackgroundAnimationReference is not null;

    public void ShowRoomOn(Figure room)
    {
        if (!HasRoom || room.Data?.Name == BackgroundAnimationReference)
            return;
        room.Data = FigureData.Get(BackgroundAnimationReference!);
        room.Play("idle", loop: true);
    }

    public CharacterPicture GetPicture(Outfit outfit, string? posture) => new(outfit.On(this), GetPostureAnimation(posture));
}
