namespace VevazAzovaz.Meta;

/// <summary>How a character is staged: what she wears at first, how she moves, where the camera looks and what stands behind her.</summary>
public partial class MetaCharacterData
{
    public int Level;
    public string Name = "";
    public float MakeUpCameraOffsetY = 3.2f;
    public float ClothesCameraOffsetY = -0.6f;
    public float FaceCameraOffsetY = 2.8f;
    public float RevealInstagramOffsetY = 90;
    public string CharacterUnhappyAnimation = "unhappy";
    public string CharacterNeutralAnimation = "neutral";
    public string CharacterHappyAnimation = "happy";
    public List<string> DefaultSkins = [];
    public Sprite? MetaStoryBackground;

    public string GetPostureAnimation(string? posture) =>
        posture switch
        {
            Postures.Unhappy => CharacterUnhappyAnimation,
            Postures.Neutral => CharacterNeutralAnimation,
            _ => CharacterHappyAnimation,
        };

    public CharacterPicture GetPicture(Outfit outfit, string? posture) => new(outfit.On(this), GetPostureAnimation(posture));
}
