namespace VevazAzovaz.TimedFeatures;

// The home screen knows when to show these. Its view gets them together with their features: until then they would lead nowhere.

/// <summary>The icon of the safe.</summary>
public class OrlanSafeButtonController : BaseHomeIcon;

/// <summary>The icon of the endless chain of offers.</summary>
public class EndlessTreasureButtonController : BaseHomeIcon;
