namespace VevazAzovaz.TimedFeatures;

// The home screen knows when to show this. Its view gets it together with its feature: until then it would lead nowhere.

/// <summary>The icon of the endless chain of offers.</summary>
public class EndlessTreasureButtonController : BaseHomeIcon;
