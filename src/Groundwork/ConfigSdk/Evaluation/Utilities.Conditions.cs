/*
 * Interprets the query language in which rules describe their users. EvalCondition works on whole
 * conditions and EvalConditionValue on a single attribute; they call each other indirectly through
 * ElemMatch, which applies a condition to list elements. Select fetches attributes by path, and
 * small helpers compare values, texts and patterns. A wrongly typed operand gives false in some
 * operators, such as "$in", but throws in others, such as "$exists" with an object.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// The query language of rules.
public static partial class Utilities
{
    /// <summary>
    /// Applies to each pattern match separately, so a condition with several patterns can take
    /// longer in total.
    /// </summary>
    private static readonly TimeSpan PatternTimeLimit = TimeSpan.FromMilliseconds(100);

    /// <summary>The first logical operator that a condition has decides alone; its other members are then ignored.</summary>
    public static bool EvalCondition(JToken attributes, JObject condition)
    {
        // The operators are looked up in this fixed order, whatever their order in the JSON.
        // Moving a check would change the result of conditions that hold more than one.
        if (condition["$or"] is { } any)
            return EvalOr(attributes, (JArray)any);
        if (condition["$nor"] is { } none)
            return !EvalOr(attributes, (JArray)none);
        if (condition["$and"] is { } all)
            return EvalAnd(attributes, (JArray)all);
        if (condition["$not"] is { } opposite)
            return !EvalCondition(attributes, (JObject)opposite);
        return condition.Properties().All(member => EvalConditionValue(member.Value, Select(attributes, member.Name)));
    }

    /// <summary>
    /// The explicit count check is needed because Any is false for an empty list, while an empty
    /// "$or" is meant to hold here.
    /// </summary>
    public static bool EvalOr(JToken attributes, JArray conditions) =>
        conditions.Count == 0 || conditions.Any(condition => EvalCondition(attributes, (JObject)condition));

    /// <summary>
    /// An empty list is met, since All finds nothing that fails.
    /// </summary>
    public static bool EvalAnd(JToken attributes, JArray conditions) =>
        conditions.All(condition => EvalCondition(attributes, (JObject)condition));

    /// <summary>
    /// Replacing a missing attribute with JSON null lets a literal null match it. The operators get
    /// the unreplaced value and treat absence themselves.
    /// </summary>
    public static bool EvalConditionValue(JToken conditionValue, JToken? attributeValue) =>
        conditionValue is JObject operators && IsOperatorObject(operators)
            ? operators.Properties().All(member => EvalOperatorCondition(member.Name, attributeValue, member.Value))
            : JToken.DeepEquals(conditionValue, attributeValue ?? JValue.CreateNull());

    public static bool IsOperatorObject(JObject obj) => obj.Properties().All(member => member.Name.StartsWith('$'));

    /// <summary>
    /// "$eq" accepts only a scalar operand, so with a list or object it is false and "$ne" is true.
    /// "$all" needs some element for each wanted entry, and one element can serve several: [5]
    /// meets [5, {"$gt": 3}].
    /// </summary>
    public static bool EvalOperatorCondition(string op, JToken? attributeValue, JToken conditionValue) =>
        op switch
        {
            "$eq" => conditionValue is JValue && JToken.DeepEquals(conditionValue, attributeValue),
            "$ne" => !EvalOperatorCondition("$eq", attributeValue, conditionValue),
            "$lt" => Compare(attributeValue, conditionValue) < 0,
            "$lte" => Compare(attributeValue, conditionValue) <= 0,
            "$gt" => Compare(attributeValue, conditionValue) > 0,
            "$gte" => Compare(attributeValue, conditionValue) >= 0,
            "$regex" => attributeValue is not null && Matches(attributeValue.ToString(), conditionValue.ToString()),
            "$in" => conditionValue is JArray allowed && HoldsText(allowed, attributeValue),
            "$nin" => conditionValue is JArray barred && !HoldsText(barred, attributeValue),
            "$all" => conditionValue is JArray wanted
                && attributeValue is JArray held
                && wanted.All(one => held.Any(element => EvalConditionValue(one, element))),
            "$elemMatch" => ElemMatch(conditionValue, attributeValue),
            "$size" => attributeValue is JArray array && EvalConditionValue(conditionValue, array.Count),
            "$exists" => (bool)conditionValue == (GetType(attributeValue) != "null"),
            "$type" => GetType(attributeValue) == conditionValue.ToString(),
            "$not" => !EvalConditionValue(conditionValue, attributeValue),
            _ => false,
        };

    /// <summary>
    /// The element is tested first as a value and then as a set of attributes, because {"$and":
    /// [...]} consists only of $ keys yet is understood by EvalCondition alone.
    /// </summary>
    public static bool ElemMatch(JToken condition, JToken? attributeValue) =>
        condition is JObject test
        && attributeValue is JArray elements
        && elements.Any(element => (IsOperatorObject(test) && EvalConditionValue(test, element)) || EvalCondition(element, test));

    /// <summary>
    /// Integers and decimals are both "number", so "$type" can't tell 1 from 1.5.
    /// </summary>
    public static string GetType(JToken? attributeValue) =>
        attributeValue?.Type switch
        {
            null or JTokenType.Null or JTokenType.Undefined => "null",
            JTokenType.Object => "object",
            JTokenType.Array => "array",
            JTokenType.Integer or JTokenType.Float => "number",
            JTokenType.String => "string",
            JTokenType.Boolean => "boolean",
            _ => "unknown",
        };

    /// <summary>
    /// The nullable cast lets the running value become null, after which the remaining steps stay
    /// null too.
    /// </summary>
    private static JToken? Select(JToken attributes, string path) =>
        path.Split('.').Aggregate((JToken?)attributes, (value, step) => (value as JObject)?[step]);

    /// <summary>
    /// The operand must be a scalar, or the cast throws; it isn't reached if the attribute is
    /// missing or is itself a list or object.
    /// </summary>
    private static int? Compare(JToken? attribute, JToken operand) => (attribute as JValue)?.CompareTo((JValue)operand);

    /// <summary>
    /// A missing value is in no list, which makes "$in" false and "$nin" true.
    /// </summary>
    private static bool HoldsText(JArray array, JToken? value) =>
        value is not null && array.Any(element => element.ToString() == value.ToString());

    private static bool Matches(string text, string pattern)
    {
        try
        {
            // The pattern can match anywhere in the text unless it has anchors, and letter case
            // counts unless the pattern itself says otherwise.
            return Regex.IsMatch(text, pattern, RegexOptions.None, PatternTimeLimit);
        }
        catch (Exception failure) when (failure is ArgumentException or RegexMatchTimeoutException)
        {
            return false;
        }
    }
}
