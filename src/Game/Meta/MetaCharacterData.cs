namespace VevazAzovaz.Meta;

/// <summary>How a character is staged: where the camera looks and what stands behind her.</summary>
public partial class MetaCharacterData
{
    public int Level;
    public string Name = "";
    public float MakeUpCameraOffsetY;
    public float ClothesCameraOffsetY;
    public float FaceCameraOffsetY;
    public bool isFemale = true;
    public Sprite? MetaStoryBackground;
}
